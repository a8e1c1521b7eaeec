#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "storage/resources/ResData.h"
#include "tilegame/progression/formats/LevelOffers.h"

class RandomSource;
class StorageM3Game;

// What the player has spent in a level, diamonds for another chance and props; a balloon may offer it back.
enum class BalloonScoreObject { Revive = 0, MatchItem = 1 };

enum class BalloonBuyType { Diamond = 1, Ad = 2, IAP = 3 };

// A balloon that can drop into the open level, and the parcel that it carries.
class InGameBalloon {
public:
    explicit InGameBalloon(const BalloonDataJson& data) : m_Data_(data) {}

    int ID() const { return m_Data_.id; }
    bool IsReturnCost() const { return m_Data_.type == 1; }
    BalloonBuyType BuyType() const { return BalloonBuyType(m_Data_.buyType); }
    int BuyParam() const { return m_Data_.buyParam; }  // Diamonds, videos, or the product.
    std::string SayText() const;
    const std::string& BalloonSprite() const { return m_Data_.balloonColor; }

    // Whether the other one is a copy of it: no two come down at once.
    bool Is(const InGameBalloon& other) const { return m_DownTime_ == other.m_DownTime_; }

    // What its parcel holds.
    std::vector<ResData> GetRewards() const;
    bool IsTimeup() const;
    std::string GetLeftTimeString() const;  // "01:15"

    // Of a parcel that costs videos.
    int WatchedAdCount = 0;

private:
    friend class LevelBalloons;
    bool MayDrop(double levelSeconds) const;

    BalloonDataJson m_Data_;
    int m_ShowCount_ = 0;    // How often it has dropped in this level,
    double m_DownTime_ = 0;  // and when; in real time.
    std::vector<ResData> m_RandomReward_;
    std::map<BalloonScoreObject, int> m_ReturnReward_;
    int m_ReturnScore_ = 0;
};

// The balloons of the open level. After a triple one may bring something by chance; after the player has paid
// for revives and props, one may offer that back. There is one at a time, with pauses between them, and a
// limit to what can be bought in a day.
class LevelBalloons {
public:
    struct Limits {
        int balloonInterval = 0;  // Seconds between two of them.
        int balloonMaxCount = 0;  // Parcels a day.
    };
    // A level begins.
    void Begin(const std::vector<const BalloonDataJson*>& balloons, const Limits& limits);

    // These give the balloon that drops now, or none.
    struct Moment {
        StorageM3Game& saved;
        RandomSource& chance;
        bool isParcelOpen = false;  // The player looks at the last one's parcel.
    };
    InGameBalloon* TripleGone(const Moment& now);
    InGameBalloon* Paid(int score, BalloonScoreObject what, const Moment& now);

    InGameBalloon* Current() const { return m_CurActiveBalloon_; }
    void OutOfTime();
    void Bought(StorageM3Game& saved);

private:
    bool IsCanGenBalloon(const Moment& now) const;
    double LevelSeconds() const;
    static bool IsLucky(const InGameBalloon& balloon, const Moment& now);
    InGameBalloon* Drop(InGameBalloon& balloon);

    Limits limits_;
    std::vector<std::unique_ptr<InGameBalloon>> m_CandidateBalloons_;
    InGameBalloon* m_CurActiveBalloon_ = nullptr;
    std::map<BalloonScoreObject, int> m_CostRecord_;  // How often the player has paid for what.
    int m_BalloonScore_ = 0;
    double m_LevelStartTime_ = 0;  // In real time, as is the end of the last one.
    std::optional<double> m_LastBalloonTime_;
};
