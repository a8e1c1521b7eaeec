#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "plugins/PluginStructs.h"

// What services without a class of their own would tell the game, and what it would ask of them: records that
// can be sent as texts.

enum ProductType { kProductTypeSubscript = 1, kProductTypeConsume, kProductTypeUnknown };

// Something that a store sells. As texts it has five fields, without the price in the player's currency.
struct ProductInfo {
    std::string productId, description, title, localePrice;
    int productType = kProductTypeConsume;
    int price = 0;

    std::vector<std::string> Encode() const;
    // Reads one from there on; none when there are too few texts. A type or price that is no number is an
    // error.
    static std::optional<ProductInfo> Decode(const std::vector<std::string>& texts, std::size_t startIndex);
    static std::vector<ProductInfo> DecodeMany(const std::vector<std::string>& texts, std::size_t startIndex);
    std::string ToString() const;
};

struct PaymentInfo {
    std::string productId, payload, desc, paymentId;
    int count = 0, productType = 0;
    std::string purchaseReceipt, purchaseSignature, purchaseInfo;
};

// A payment, for whoever counts them.
struct DataStatPurchase : PaymentInfo {
    std::string userId;
    int revenue = 0;

    DataStatPurchase& CopyPaymentInfo(const PaymentInfo& payment);
};

// ---- What a service tells ----

enum MessageType {
    kMessageTypeLoginOver = 1,
    kMessageTypeLogoutOver,
    kMessageTypeRefreshUserInfoOver,
    kMessageTypeChangePermissionOver,
    kMessageTypePayOver,
    kMessageTypeRestoreOver,
    kMessageTypeConsumeOver,
    kMessageTypeGetUnfinishedOver,
    kMessageTypeGetProductListOver,
    kMessageTypeAdsLoaded,
    kMessageTypeAdsWatched,
    kMessageTypeAdsPlayFinished,
    kMessageTypeAdsAvailabilityChanged,
    kMessageTypeNetworkStatusChanged
};

struct MessageBase {
    int msg = 0;  // MessageType
    std::string pluginId, context;
    std::optional<SDKError> error;

    // So that it can be used again.
    void Clear() { *this = {}; }
};
struct MSGPayment : MessageBase {
    PaymentInfo paymentInfo;
};
struct MSGPaymentArray : MessageBase {
    std::vector<PaymentInfo> paymentInfos;
};
struct MSGProductArray : MessageBase {
    std::vector<ProductInfo> productInfos;
};
struct MSGAdsLoaded : MessageBase {
    AdsUnitDefine adsUnit;
};
struct MSGAdsWatched : MSGAdsLoaded {};
struct MSGAdsPlayFinished : MSGAdsLoaded {};
struct MSGAdsAvailabilityChanged : MSGAdsLoaded {
    bool newAvailability = false;
};
struct MSGNetworkStatusChanged : MessageBase {
    int newStatus = 0;
};

// ---- What it is asked for ----

struct PARAMLogin {
    std::vector<int> permissions;
    std::string context;
};
struct PARAMPay {
    std::string productId, desc, payload;
    int count = 0;
};

enum UrgentLevel { kUrgentLevelCrash = 1, kUrgentLevelError, kUrgentLevelWarning, kUrgentLevelDefect };

struct PARAMErrorReport {
    std::string logFilePath, reason;
    std::vector<std::string> stackTrace;
    std::string gameVersion;
    int urgentLevel = kUrgentLevelError;
    std::string userId, userContact;
    std::int64_t utcTimeInSeconds = 0;
    std::string description;
};
