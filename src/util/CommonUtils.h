#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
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

// The small functions that nearly every window and feature calls. Each theme has a .cpp of its own.
class CommonUtils {
public:
    // ---- CommonUtils.cpp: logging, objects, texts, small services ----

    static void Log(std::string_view text, ColorOfLog color = ColorOfLog::silver);
    static void LogError(std::string_view text);
    static std::string ToHexColor(ColorOfLog color);

    static SceneObject* Find(const SceneObject* object, std::string_view path);
    // Puts the child below the parent, at its place, unturned and in its own size.
    static void AddChild(SceneObject* parent, SceneObject* child);
    static void SetVisible(SceneObject* object, bool visible);
    static void DestroyAllChildren(SceneObject& object);

    static std::string FirstCharToUpper(const std::string& text);
    static bool IsEmail(std::string_view text);
    static void SendFireBaseEvent(const std::string& name, const std::string& info);
    static void OpenCommonConfirmWindow(const NoticeUIData& notice);
    static bool IsLocalConfigValid(const std::string& fetchedSecond);

    // ---- CommonUtils.Time.cpp ----
    // Three clocks in milliseconds, which must not be mixed; see ARCHITECTURE.md.

    static std::int64_t GetCurTime();    // Local date and time, counted as if it were UTC.
    static std::int64_t GetUTCTime();    // True Unix time.
    static std::int64_t GetTimeStamp();  // Local time since the epoch as this zone began it.
    static std::int64_t ConvertDateTimeToTimeStamp(const DateTime& time);
    static DateTime ConvertFromUnixTimestamp(std::int64_t milliseconds);
    static DateTime GetTodayZero();
    static int GetDayCountsFromInstallInLocal();
    // Whether n_day falls on a later calendar day than cur_day.
    static bool IsDateTimeNextDayLeast(const DateTime& n_day, const DateTime& cur_day);
    // Whether it is at or after this hour of the day after the stamp's.
    static bool IsTimeOverNextClock(std::int64_t timestamp, int next_clock);
    static std::int64_t TimeOnNextClock(const DateTime& time, int next_clock);
    // Milliseconds until then; negative once it has passed.
    static std::int64_t TimeDiffToNextClock(std::int64_t timestamp, int next_clock);
    static std::string ConvertMSDiff2Time(std::int64_t diff);
    static std::string GetLeftTimeString(std::int64_t milliseconds);
    static std::string FormatLongToTimeStr(std::int64_t milliseconds, bool usingFullFormat = true);
    static std::string ConvertDateNumber(int number);

    // ---- CommonUtils.Work.cpp: work that takes time, as routines for the caller to start ----

    static Routine DelayWork(float delayTime, std::function<void()> action);
    static Routine DelayWorkFrame(int delayFrame, std::function<void()> action);
    static Routine ProgressWork(float time, std::function<void(float)> time_cb, std::function<void()> finish_cb);
    static Routine PlayAnimation(Ref<Animator> animator, std::string playAnimName, std::string endAnimName,
                                 std::function<void()> onEnd, float alter_time = -1);
    static Routine DoProgressJump(Ref<Slider> slider, float from, float to, float time,
                                  std::function<void()> callBack = {});
    static Routine DoNumberJump(Ref<LocalizeRichText> text, int from, int to, float time, std::string suffix = {},
                                std::function<void()> action = {});
    // Reads a file of the device and hands over its text, or none.
    static Routine ReadFileTxt(std::string file_path, std::function<void(const std::string*)> cb);
    static void TransformDelayWork(SceneObject& object, float delayTime, std::function<void()> action);
    static Tween DelayedCall(float delay, std::function<void()> callback, bool ignoreTimeScale = true);

    // ---- CommonUtils.Animations.cpp: how windows and buttons pop ----

    static void TweenOpen(SceneObject& object, bool adjustPad = false);
    static void TweenClose(SceneObject& object, std::function<void()> callback);
    static void TweenBuyBoost(SceneObject& object);
    static void DoScale(SceneObject& object, const std::string& doScaleKey, bool checkTag);
    static std::vector<SceneObject*> FindDoScaleChildren(SceneObject& object);
    // Lets diamonds fly from there to the player's own, if these can be seen.
    static void AotuFlyDiamonds(const SceneObject& start);

    // ---- CommonUtils.Rewards.cpp: reward texts, random numbers, lists ----

    struct ResImage {
        std::string atlas, image;
    };
    static std::vector<ResData> ConvertString2CommonResData(const std::string& text, char first_layer = '#',
                                                            char second_layer = ',');
    static std::map<int, int> RewardStringToData(const std::string& text, char splitChar1 = '#',
                                                 char splitChar2 = ',');
    static int StringToInt(const std::string& text);
    static std::vector<int> StringToIntList(const std::string& text);
    static ResImage Parse2Res(const std::string& text, char split = ',');
    static const Sprite* GetRewardImage(const std::string& image);
    // The game's shared random source.
    static RandomSource& GetRandomer();
    static std::vector<int> GenerateRandom(int count, int min, int max);

    // ---- CommonUtils.Levels.cpp: which level comes next, and for what ----

    static void FillNextGameLevel(bool is_activity);
    static void FillLevelTrainChallenge(int day_index, int level_id, int play_state);
    static bool IsLevelUnlocked(int levelId) { return true; }

    // ---- CommonUtils.Story.cpp: the characters in windows ----

    // The figure of this name below the root, doing this without end; `cm` runs what has to wait. None when there
    // is no such figure.
    static Figure* LoadSpineData(const std::string& spine_name, const std::string& action, SceneObject& root,
                                 bool flip, Component& cm);
    // The same by the number that the story gives the character.
    static Figure* CreateSpineNpcAt(SceneObject& root, int npc_id, const std::string& action, bool flip,
                                    Component& delay_host);
    // Lets a figure do once more what it began with, from this second on.
    static void ResetSpineAnim(SceneObject* object, float time);

    // ---- CommonUtils.Screen.cpp: the window's shape, points, scrolling ----

    static bool IsLE_16_10();  // 16:10 and squarer.
    static bool IsPad();
    static bool IsWideScreenDevice();
    static bool IsFullScreenIOS() { return false; }
    static float Px2Dp(float pixels);
    static float Dp2Px(float units);
    static Vec2 ScreenToCanvasPos(const SceneObject& rectangle, Vec2 screen);
    static Vec2 WorldToCanvasPos(const SceneObject& rectangle, Vec3 world);
    static float CalculateHorizontalNormalizedPosition(ScrollView& view, const SceneObject& target, float alignment);
    static void HorizontallyAlign(ScrollView& view, const SceneObject& target, float alignment);
};
