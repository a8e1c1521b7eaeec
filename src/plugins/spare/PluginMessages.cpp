/*
 * Turns product records into flat lists of texts and back, and copies payment data into a
 * statistics record. Encode and Decode share one order, id, type, price, description, title, so a
 * change to either needs the same in the other and in fieldsOfProduct.
 */
#include "plugins/spare/PluginMessages.h"

#include <fmt/format.h>

#include "util/StringUtils.h"

static constexpr std::size_t fieldsOfProduct = 5;

std::vector<std::string> ProductInfo::Encode() const {
    return {productId, std::to_string(productType), std::to_string(price), description, title};
}

std::optional<ProductInfo> ProductInfo::Decode(const std::vector<std::string>& texts,
                                               std::size_t startIndex) {
    if (startIndex + fieldsOfProduct > texts.size()) return {};
    const std::string* const fields = &texts[startIndex];
    return ProductInfo{.productId = fields[0],
                       .description = fields[3],
                       .title = fields[4],
                       .productType = StringUtils::Parse<int>(fields[1]),
                       .price = StringUtils::Parse<int>(fields[2])};
}

std::vector<ProductInfo> ProductInfo::DecodeMany(const std::vector<std::string>& texts,
                                                 std::size_t startIndex) {
    std::vector<ProductInfo> products;
    // Decode ends the loop: of 12 texts from 0 on, records begin at 0 and 5, and at 10 the last
    // two are too few and are dropped.
    for (; const auto product = Decode(texts, startIndex); startIndex += fieldsOfProduct)
        products.push_back(*product);
    return products;
}

std::string ProductInfo::ToString() const {
    return fmt::format("[ProductInfo id:{} title:{} price:{} localePrice:{} type:{} description:{}]",
                       productId, title, price, localePrice, productType, description);
}

DataStatPurchase& DataStatPurchase::CopyPaymentInfo(const PaymentInfo& payment) {
    // Assigns the base part alone; userId and revenue stay as they were.
    static_cast<PaymentInfo&>(*this) = payment;
    return *this;
}
