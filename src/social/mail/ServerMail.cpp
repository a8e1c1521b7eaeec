/*
 * Turns a letter from the server's protocol message into what the mailbox and its window ask of a
 * MailData. The presents are converted once, in the constructor, and those that ReadReward turns
 * down are left out. Title and text are looked up on every call through Words, so they follow the
 * language that is set at that moment.
 */
#include "social/mail/ServerMail.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <stdexcept>
#include <utility>

#include "config/localization/LocaleConfigManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/system/Machine.h"
#include "storage/resources/EnergyAsTime.h"
#include "storage/resources/Reward.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

using QuorraKit::Network::API::Protocol::Mail;

// None, with an error line, for what this game can't give. An amount that is too large would become negative,
// and take something away.
static std::optional<ResData> ReadReward(const Mail::Reward& reward) {
    // The protocol's numbers are unsigned: 3000000000 would turn into -1294967296 as an int.
    constexpr std::uint32_t most = std::numeric_limits<int>::max();
    if (reward.reward_id() > most || reward.reward_value() > most) {
        DebugUtil::LogError("a letter's reward is too large");
        return {};
    }
    const int id = int(reward.reward_id()), amount = int(reward.reward_value());
    if (reward.reward_type().find("room_node") == std::string::npos) {
        const ResData present = RewardOf(id, amount);
        // The picture is looked up for the id that the server sent, before energy is exchanged
        // below.
        if (present.kind == ResData::Kind::Resource &&
            MainDataConfigManager::Instance().GetResourceImage(id).atlas.empty())
            return {};
        if (ResourceId(id) == ResourceId::Energy)
            return RewardOf(ResourceId::infinity_energy, EnergyAsTime(amount));
        return present;
    }
    try {
        // The extra text has to hold a number here. If ReadNumber throws, this present is dropped
        // while the letter stays. The amount plays no part.
        return PlaceIn(ReadNumber(reward.extra()), id);
    } catch (const std::invalid_argument& error) {
        DebugUtil::LogError("a letter's reward: {0}", error.what());
        return {};
    }
}

ServerMail::ServerMail(Mail mail) : m_Mail_(std::move(mail)) {
    // Reads m_Mail_, since mail has been moved from by now.
    for (const Mail::Reward& reward : m_Mail_.rewards())
        if (const auto item = ReadReward(reward)) rewards_.push_back(*item);
}

// In the player's language, else in English, else as they are for everybody.
const Mail::MailInfo& ServerMail::Words() const {
    // The result refers into m_Mail_, and is good as long as the letter lives.
    const auto& all = m_Mail_.locale_mail_infos();
    for (const std::string& locale : {LocalizationManager::Instance().GetCurrentLocale(), std::string("en")})
        if (const auto found = all.find(locale); found != all.end()) return found->second;
    return m_Mail_.mail_info();
}

std::string ServerMail::GetTitle() const { return LocaleConfigManager::Harmless(Words().title()); }
std::string ServerMail::GetContent() const { return LocaleConfigManager::Harmless(Words().message()); }

// A newer server may name a text that this game doesn't have.
std::string ServerMail::ButtonTextKey() const {
    // The text itself is dropped; what counts is whether the key is known. An empty answer makes
    // the mail window use its usual claim text.
    std::string text;
    const std::string& key = m_Mail_.button_key();
    return LocalizationManager::Instance().TryGetLocalizedString(key, text) ? key : "";
}

void ServerMail::Jump2Link() const {
    if (HasLink()) Machine::OpenAddress(m_Mail_.link());
}
