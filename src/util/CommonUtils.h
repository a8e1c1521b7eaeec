#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/time/Tween.h"
#include "util/ColorOfLog.h"
#include "util/DateTime.h"

class Animator;
class Figure;
class LocalizeRichText;
class ScrollView;
class Slider;
struct NoticeUIData;
struct ResData;
struct Sprite;
class RandomSource;

// The small functions that nearly every window and feature calls. Each theme has a .cpp of its own, in the
// folder of what it needs.
class CommonUtils {
public:
    // ---- CommonUtils.cpp: logging, objects, texts, small services ----

    static void Log(std::string_view text, ColorOfLog color = ColorOfLog::silver);
    static void LogError(std::string_view text);

    // The child at this path, or none; an object that isn't there has none.
    static SceneObject* Find(const SceneObject* object, std::string_view path);
    // The object's component of this kind, added when it is missing.
    template <class T, class Object>
    static T& MustGetComponent(Object& object) {
        return object.template GetOrAdd<T>();
    }
    // Puts the child below the parent, at its place, unturned and in its own size.
    static void AddChild(SceneObject* parent, SceneObject* child);
    static void SetVisible(SceneObject* object, bool visible);
    static void DestroyAllChildren(SceneObject& object);

    static std::string FirstCharToUpper(const std::string& text);
    // The game's shared random source.
    static RandomSource& GetRandomer();
    // Whether the window is 16:10 or squarer.
    static bool IsLE_16_10();
    // Asks the player something: see NoticeController.
    static void OpenCommonConfirmWindow(const NoticeUIData& notice);

    // ---- CommonUtils.Time.cpp ----
    // Three clocks in milliseconds, which must not be mixed; see ARCHITECTURE.md.

    static std::int64_t GetCurTime();    // Local date and time, counted as if it were UTC.
    static std::int64_t GetUTCTime();    // True Unix time.
    static std::int64_t GetTimeStamp();  // Local time since the epoch as this zone began it.
    static DateTime ConvertFromUnixTimestamp(std::int64_t milliseconds);
    static DateTime GetTodayZero();
    // Whether a stamp of GetCurTime is of today. A clock that was wrong then, or is now, makes it another
    // day.
    static bool IsToday(std::int64_t timestamp);
    // Whether it is at or after this hour of the day after the stamp's. One from the future counts as past.
    static bool IsTimeOverNextClock(std::int64_t timestamp, int next_clock);
    static std::int64_t TimeOnNextClock(const DateTime& time, int next_clock);
    // Milliseconds until then; negative once it has passed.
    static std::int64_t TimeDiffToNextClock(std::int64_t timestamp, int next_clock);

    // ---- CommonUtils.LeftTime.cpp: lengths of time in the player's language ----

    // What is left of a time, in its largest units: "2D", "01h05m", "59:59".
    static std::string ConvertMSDiff2Time(std::int64_t diff);
    // "02d", "01h05m", "59:59"; "--:--" when nothing is left.
    static std::string GetLeftTimeString(std::int64_t milliseconds);
    // "1d 05:30", "05:30:00"; shorter "1d 5h".
    static std::string FormatLongToTimeStr(std::int64_t milliseconds, bool usingFullFormat = true);

    // ---- CommonUtils.Install.cpp, CommonUtils.Analytics.cpp ----

    static int GetDayCountsFromInstallInLocal();  // Midnights since the player's first run.
    // Tells the outside analytics service, where there is one.
    static void SendFireBaseEvent(const std::string& name, const std::string& info);

    // ---- CommonUtils.Work.cpp: work that takes time, as routines for the caller to start ----

    static Routine DelayWork(float delayTime, std::function<void()> action);
    static Routine DelayWorkFrame(int delayFrame, std::function<void()> action);
    static Routine ProgressWork(float time, std::function<void(float)> time_cb,
                                std::function<void()> finish_cb);
    static Routine DoProgressJump(Ref<Slider> slider, float from, float to, float time,
                                  std::function<void()> callBack = {});

    // ---- CommonUtils.Animations.cpp: how windows and buttons pop ----

    static void TweenOpen(SceneObject& object, bool adjustPad = false);

    // ---- CommonUtils.Rewards.cpp: reward texts, lists ----

    struct ResImage {
        std::string atlas, image;
    };
    // Reads a reward text as records, whose amounts may be ranges; empty, with an error line, when faulty.
    static std::vector<ResData> ConvertString2CommonResData(const std::string& text, char first_layer = '#',
                                                            char second_layer = ',');
    static int StringToInt(const std::string& text);
    static ResImage Parse2Res(const std::string& text, char split = ',');
    // Adds what the first map lacks; what it has, it keeps.
    template <class Map>
    static void Merge(Map& first, const Map& second) {
        first.insert(second.begin(), second.end());
    }

    // ---- CommonUtils.Levels.cpp: which level comes next, and for what ----

    static void FillNextGameLevel(bool is_activity);
    static void FillLevelTrainChallenge(int day_index, int level_id, int play_state);

    // ---- CommonUtils.Story.cpp: the characters in windows ----

    // The figure of this name in this pose, standing on the lower edge of the root; mirrored if asked. None,
    // with an error line, when there is no such figure.
    static Figure* LoadSpineData(const std::string& spine_name, const std::string& action, SceneObject& root,
                                 bool flip);
    // The figure of the character that has this number in the story.
    static Figure* CreateSpineNpcAt(SceneObject& root, int npc_id, const std::string& action, bool flip);

    // ---- CommonUtils.Screen.cpp: the window's shape, points, scrolling ----

    static Vec2 ScreenToCanvasPos(const SceneObject& rectangle, Vec2 screen);
    static float CalculateHorizontalNormalizedPosition(ScrollView& view, const SceneObject& target,
                                                       float alignment);
    static void HorizontallyAlign(ScrollView& view, const SceneObject& target, float alignment);

    // ---- Spare: the game does without these ----

    static std::string ToHexColor(ColorOfLog color);
    static bool IsEmail(std::string_view text);
    // Whether a table that was fetched at this Unix second, written as text, is still good.
    static bool IsLocalConfigValid(const std::string& fetchedSecond);

    static std::int64_t ConvertDateTimeToTimeStamp(const DateTime& time);
    // Whether n_day falls on a later calendar day than cur_day.
    static bool IsDateTimeNextDayLeast(const DateTime& n_day, const DateTime& cur_day);
    static std::string ConvertDateNumber(int number);  // At least two digits.

    static void TweenClose(SceneObject& object, std::function<void()> callback);
    static Routine PlayAnimation(Ref<Animator> animator, std::string playAnimName, std::string endAnimName,
                                 std::function<void()> onEnd, float alter_time = -1);
    static Routine DoNumberJump(Ref<LocalizeRichText> text, int from, int to, float time,
                                std::string suffix = {}, std::function<void()> action = {});
    // Reads a file of the device and hands over its text, or none.
    static Routine ReadFileTxt(std::string file_path, std::function<void(const std::string*)> cb);
    static void TransformDelayWork(SceneObject& object, float delayTime, std::function<void()> action);
    static Tween DelayedCall(float delay, std::function<void()> callback, bool ignoreTimeScale = true);

    static void TweenBuyBoost(SceneObject& object);
    static void DoScale(SceneObject& object, const std::string& doScaleKey, bool checkTag);
    static std::vector<SceneObject*> FindDoScaleChildren(SceneObject& object);
    // Lets diamonds fly from there to the player's own, if these can be seen.
    static void AotuFlyDiamonds(const SceneObject& start);

    // Amounts by the number of their resource, in the order of the text: "201,100#101,5". A third number caps
    // the amount. Throws std::invalid_argument for what isn't a number.
    using Amounts = std::vector<std::pair<int, int>>;
    static Amounts RewardStringToData(const std::string& text, char splitChar1 = '#', char splitChar2 = ',');
    static std::vector<int> StringToIntList(const std::string& text);
    static const Sprite* GetRewardImage(const std::string& image);
    // Different numbers, so many, from min up to, but not including, max; throws std::out_of_range for fewer.
    static std::vector<int> GenerateRandom(int count, int min, int max);
    // The same items in another order.
    template <class Item, class Random>
    static std::vector<Item> RandomSortList(const std::vector<Item>& list, Random& random) {
        std::vector<Item> sorted;
        for (const Item& item : list)
            sorted.insert(sorted.begin() + random.Draw(int(sorted.size()) + 1), item);
        return sorted;
    }

    static bool IsLevelUnlocked(int levelId) { return true; }
    // Lets a figure take its pose anew, from this second on.
    static void ResetSpineAnim(SceneObject* object, float time);

    static bool IsPad();
    static bool IsWideScreenDevice();
    static bool IsFullScreenIOS() { return false; }
    static float Px2Dp(float pixels);
    static float Dp2Px(float units);
    static Vec2 WorldToCanvasPos(const SceneObject& rectangle, Vec3 world);
    // Scrolls a list until the row of this cell is the first to be seen, or the list is at its end: at once,
    // or in so many frames.
    static void ScrollVertically2Cell(ScrollView& view, const SceneObject& cell, int scrollFrames = 0);
};
