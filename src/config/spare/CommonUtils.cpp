/*
 * Helpers that stand alone: they judge texts, compare days, wait for animations and counters, read
 * reward lists and draw random numbers. None needs another to be called first, and nothing stays
 * between calls but the random source in GenerateRandom. The coroutines take their arguments by
 * value, because they go on after the caller's variables may be gone, and they test a Ref again
 * after each wait, since its object can vanish meanwhile.
 */
#include "util/CommonUtils.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "assets/ResourcesManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "util/StringUtils.h"
#include "util/Utils.h"
#include "util/formats/RandomSource.h"

// ---- Texts and small services ----

namespace {

// The cast is needed: isalnum is undefined for negative values, and a byte of a UTF-8 letter is
// negative where char is signed.
bool IsLetterOrDigit(char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; }

// Letters, digits, "-", "_" and `also` between two letters or digits.
bool IsWord(std::string_view text, char also = '-') {
    // With the default '-' nothing is added to the set. With '.', "a.b" passes, but ".a" and "a."
    // fail at their ends.
    const auto fits = [also](char c) { return IsLetterOrDigit(c) || c == '-' || c == '_' || c == also; };
    return !text.empty() && IsLetterOrDigit(text.front()) && IsLetterOrDigit(text.back()) &&
           std::ranges::all_of(text, fits);
}

}  // namespace

std::string CommonUtils::ToHexColor(ColorOfLog color) {
    constexpr std::array colors = {"00ffffff", "000000ff", "0000ffff", "a52a2aff", "0000a0ff",
                                   "008000ff", "808080ff", "add8e6ff", "00ff00ff", "ff00ffff",
                                   "800000ff", "000080ff", "808000ff", "ffa500ff", "800080ff",
                                   "ff0000ff", "c0c0c0ff", "008080ff", "ffffffff", "ffff00ff"};
    // A negative value turns into a huge index, so it ends at black like 20 and above. The list
    // has to keep the order of ColorOfLog.
    const auto index = std::size_t(color);
    return index < colors.size() ? colors[index] : "000000ff";
}

// By hand: a regular expression on a text from outside can overflow the stack.
bool CommonUtils::IsEmail(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    // This is the first "@". A second one lands in the host, where no part may contain it.
    const std::size_t at = text.find('@');
    if (at == text.npos || !IsWord(text.substr(0, at), '.')) return false;

    // "aa.bb.com" leaves "aa" and "bb" in host and "com" in top. Without a dot host is empty, and
    // the text is refused.
    auto host = StringUtils::Split(text.substr(at + 1), '.');
    const std::string top = host.back();
    host.pop_back();
    const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; };
    const auto isPart = [](const std::string& part) { return part.size() > 1 && IsWord(part); };
    return !host.empty() && std::ranges::all_of(host, isPart) && top.size() >= 2 && top.size() <= 9 &&
           std::ranges::all_of(top, isLetter);
}

bool CommonUtils::IsLocalConfigValid(const std::string& fetchedSecond) {
    try {
        // With a pause of 600 seconds and the clock at 10000, 9401 is still good and 9400 isn't.
        const auto fetched = StringUtils::Parse<std::int64_t>(fetchedSecond);
        return fetched > Utils::TotalSeconds() -
                             MainDataConfigManager::Instance().GlobalConfig().SeverActivityDataFetchCD;
    } catch (const std::invalid_argument&) {
        return false;
    }
}

// ---- Dates ----

std::int64_t CommonUtils::ConvertDateTimeToTimeStamp(const DateTime& time) { return time.Milliseconds(); }

// The time of day doesn't count: 00:01 is a later day than 23:59 the evening before.
bool CommonUtils::IsDateTimeNextDayLeast(const DateTime& n_day, const DateTime& cur_day) {
    return n_day.Date() > cur_day.Date();
}

std::string CommonUtils::ConvertDateNumber(int number) {
    return (number > 9 ? "" : "0") + std::to_string(number);
}

// ---- Work that takes time ----

Routine CommonUtils::PlayAnimation(Ref<Animator> animator, std::string playAnimName, std::string endAnimName,
                                   std::function<void()> onEnd, float alter_time) {
    // Without an animator onEnd isn't called either.
    if (!animator) co_return;
    animator->Play(playAnimName);
    co_await EndOfFrame();
    const float length = animator ? animator->Length() : 0;
    // One frame has passed already, so it is taken off. alter_time can only shorten: of 2 seconds,
    // 0.5 leaves 0.5, while 3 or 0 leaves 2. If the animator has vanished, the length is 0 and
    // onEnd still comes.
    co_await Seconds((alter_time > 0 ? std::min(length, alter_time) : length) - Clock::FrameTime());
    if (animator && !endAnimName.empty()) animator->Play(endAnimName);
    if (onEnd) onEnd();
}

// Thirty times a second, with equal waits between them.
Routine CommonUtils::DoNumberJump(Ref<LocalizeRichText> text, int from, int to, float time,
                                  std::string suffix, std::function<void()> action) {
    // Half a second gives 15 steps. With no time there are none: the only pass shows `to` at once,
    // and nothing is divided by 0. From 0 to 100 in 15 steps, step 1 shows 6; the last takes `to`
    // itself, free of rounding.
    const int count = std::max(int(time * 30), 0);
    for (int step = 0; step <= count; ++step) {
        const int number =
            step == count ? to : int(float(from) + float(to - from) / float(count) * float(step));
        if (text) text->SetText(std::to_string(number) + suffix, true);
        if (count > 0) co_await Seconds(time / float(count));
    }
    if (action) action();
}

Routine CommonUtils::ReadFileTxt(std::string file_path, std::function<void(const std::string*)> cb) {
    co_await NextFrame();
    std::ifstream file(file_path, std::ios::binary);
    std::stringstream text;
    if (file) text << file.rdbuf();
    const std::string content = text.str();
    // Null means that the file couldn't be opened; an empty file gives an empty text. The pointer
    // is good only during the call.
    if (cb) cb(file ? &content : nullptr);
}

// The tween serves as the clock, so the object also ends at scale 1.
void CommonUtils::TransformDelayWork(SceneObject& object, float delayTime, std::function<void()> action) {
    Tween::Scale(object, {1, 1, 1}, delayTime).OnComplete(std::move(action));
}

Tween CommonUtils::DelayedCall(float delay, std::function<void()> callback, bool ignoreTimeScale) {
    return Tween::DelayedCall(delay, std::move(callback)).SetRealTime(ignoreTimeScale);
}

// ---- Rewards and random numbers ----

CommonUtils::Amounts CommonUtils::RewardStringToData(const std::string& text, char splitChar1,
                                                     char splitChar2) {
    Amounts rewards;
    for (const std::string& item : StringUtils::Split(text, splitChar1)) {
        const auto parts = StringUtils::Split(item, splitChar2);
        const int id = StringUtils::Parse<int>(parts[0]);
        if (id == -1 || parts.size() < 2 || parts.size() > 3) continue;
        int amount = StringUtils::Parse<int>(parts[1]);
        // A third part is a ceiling: "101,10,5" gives 5 of 101.
        if (parts.size() == 3) amount = std::min(amount, StringUtils::Parse<int>(parts[2]));

        // A repeated id keeps its first place but takes the later amount; they aren't added up.
        const auto known = std::ranges::find(rewards, id, &Amounts::value_type::first);
        if (known == rewards.end())
            rewards.emplace_back(id, amount);
        else
            known->second = amount;
    }
    return rewards;
}

std::vector<int> CommonUtils::StringToIntList(const std::string& text) {
    return StringUtils::StringToIntList(text);
}

const Sprite* CommonUtils::GetRewardImage(const std::string& image) {
    return ResourcesManager::Instance().GetSpriteVariant("UICommonAtlas", image);
}

// Each of the last `count` numbers of the range brings in a number up to itself, or itself where that one is
// there already: so all are different after `count` draws.
std::vector<int> CommonUtils::GenerateRandom(int count, int min, int max) {
    const std::int64_t values = std::int64_t(max) - min;
    // max itself is never drawn. count may equal the size of the range, which then comes out
    // whole.
    if (values <= 0 || count < 0 || count > values)
        throw std::out_of_range(
            fmt::format("Range {} to {} ({} values), or count {} is illegal", min, max, values, count));
    static RandomSource source{std::uint64_t(GetUTCTime())};  // Others draw on undisturbed.
    std::vector<int> numbers;
    // For 3 numbers from 1 up to 6, last is 3, 4, 5. Draws of 2, 2, 1 give 2, 4, 1: the second 2
    // is taken, so 4 steps in, which no earlier draw could reach. The order isn't evenly mixed: 5
    // can only come at the end.
    for (int last = max - count; last < max; ++last) {
        const int drawn = min + source.Draw(last - min + 1);
        const bool isThere = std::ranges::find(numbers, drawn) != numbers.end();
        numbers.push_back(isThere ? last : drawn);
    }
    return numbers;
}
