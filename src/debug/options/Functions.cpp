// What leads to features: levels, rooms, stories, offers.

#include <fmt/format.h>

#include <algorithm>
#include <memory>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "debug/Shortcuts.h"
#include "debug/options/DebugOptions.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "engine/system/Program.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/APIManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "protocol/profile.pb.h"
#include "scenes/SceneFsm.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "social/friends/ShareModel.h"
#include "social/mail/MailModel.h"
#include "social/mail/spare/ServerCMD.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UIChooseProgressController.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"
#include "util/DebugSwitches.h"

namespace {

using QuorraKit::Network::API::Protocol::CGetConfig;
using QuorraKit::Network::API::Protocol::ErrorCode;
using QuorraKit::Network::API::Protocol::Profile;
using QuorraKit::Network::API::Protocol::SGetConfig;

// What the number options write and the actions below read, so a steps file needs two lines:
// "option LevelIndex 14", then "option JumpLevel". JumpLevel and PlayLevel share level, and the
// three options for pack groups share offer. All are 0 until somebody types.
int payCents = 0, guide = 0, story = 0, tiles = 0, offer = 0, level = 0;
std::string objectPath;

StorageMain& Main() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
StorageM3Game& M3() { return *StorageManager::Instance().GetStorage<StorageM3Game>(); }
// Needs a room to be there. The options that lead here carry InRoom, so Use refuses them
// elsewhere; a new one has to carry it too.
Room& TheRoom() { return *RoomManager::Instance().CurrentInRoom(); }
// A new one, also where an old one is open: much may have changed since.
DebugOption::Action Open(const char* window) {
    // Only the pointer is captured, so the name must live as long as the option, as literals and
    // constants do.
    return [=] {
        UIManager::Instance().CloseWindow(window, true);
        UIManager::Instance().OpenWindow(window);
    };
}

// ---- Money and server ----

void Pay() {
    // The corrected number is written back, so that the panel shows it too: -5 becomes 0.
    payCents = std::max(payCents, 0);
    // Sets the sum and doesn't add to it: clicking twice with 499 leaves 499.
    StorageManager::Instance().GetStorage<StorageCommon>()->RevenueUSDCents = payCents;
    InGameLevelSubSystem::Instance().PlayerPay(payCents);
}

// The question to a player whose devices went different ways. Here both homes are his own.
void RaiseConflict() {
    // Shared with the window, which can still need the profile after this function has returned.
    const auto profile = std::make_shared<Profile>();
    profile->set_json(StorageManager::Instance().ToJson());
    auto* window =
        UIManager::Instance().OpenTovelingWindow<UIChooseProgressController>(UINameConst::UIChooseProgress);
    // Without a window there is nobody to ask, and nothing happens.
    if (window) window->SetData(profile);
}

void AskServer() {
    const auto tell = [](const std::string& text) {
        NoticeUIData notice;
        notice.DescString = text;
        CommonUtils::OpenCommonConfirmWindow(notice);
    };
    CGetConfig request;
    request.set_route("minSupportAppVer");
    // Both callbacks hold their own copy of tell, because the answer can come when this function
    // is long over. A failure is shown in the same window as an answer, as the name of the error
    // code followed by the reason.
    APIManager::Instance().Send<CGetConfig, SGetConfig>(
        request, [=](const SGetConfig& answer) { tell(answer.config().json()); },
        [=](ErrorCode code, const std::string& reason, const SGetConfig*) {
            tell(QuorraKit::Network::API::Protocol::ErrorCode_Name(code) + reason);
        });
}

// ---- Levels ----

void JumpLevel() {
    // The number means levels won, not the level to play: 14 leaves the player with 14 behind him.
    // The main screen is refreshed afterwards to show it.
    Shortcuts::SetWins(level);
    UIMainGroupController::RefreshUI();
}

void PlayLevel() {
    // Checked before anything changes, so an unknown number leaves level, windows and scene as
    // they were.
    if (!M3ConfigManager::Instance().Levels().contains(level))
        throw UsageError(fmt::format("there is no level {}", level));
    // The level is chosen and the open windows are remembered before the scene changes. The change
    // itself is left to the transition, which gets it as a callback.
    LevelDataModel::Instance().SetLevel(level);
    UIManager::Instance().SaveExistWindows();
    UITransitionController::Show([] { SceneFsm::Instance().ChangeScene(SceneType::TileGame, {}); });
}

void GiveTile() {
    if (!HomeDataConfigManager::Instance().GetTileGroupData(tiles))
        throw UsageError(fmt::format("there are no tiles {}", tiles));
    // Booked under the reason of a chest for a won level, not under the debug reason.
    InventorySubSystem::Instance().AddTileByTileGroup(1, tiles, -1,
                                                      BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_WIN_CHEST);
}

// Both go back together; otherwise the progress last shown would be ahead of the real one.
void ForgetRush() { M3().CurrentLevelRushProgress = M3().LastShowLevelRushProgress = 0; }

void TellStory() {
    // 0 is what story holds before StoryID has been written.
    if (story <= 0) throw UsageError("which story?");
    StorySubSystem::Instance().DEBUG_StartStory(story);
}

// ---- Rooms ----

void SendLetters() {
    // He gets them again, also those that he has kept; but none twice at once.
    std::vector<const RoomRewardJson*> letters;
    for (const auto& [nodes, letter] :
         RoomManager::Instance().CurrentInOrMaxUnLockedRoom()->Data().AllRoomChests())
        if (!Main().MailData.RoomRewards.Contains(letter->id)) letters.push_back(letter);
    // The marks of having been received go first, so that the letters count as new when they are
    // sent.
    for (const RoomRewardJson* letter : letters) Main().InventoryData.ReceivedRoomLetter.Remove(letter->id);
    MailModel::Instance().SendRoomNodeRewardMail(letters);
}

void WinPlaces() {
    auto& won = Main().InventoryData.ChestGainNodes;
    for (const TableRoom_Node* node : TheRoom().Data().GetAllNode()) {
        // A place without a constraint gives an empty list, so it is passed over; one is taken if
        // -1 is among its numbers.
        const auto after = node->node_Constraint.value_or(std::vector<int>());
        // Places already noted keep their value, so one that stands at true isn't set back to
        // false.
        if (std::ranges::find(after, -1) != after.end() && !won.Contains(node->id)) won.Set(node->id, false);
    }
}

// ---- Offers ----

void BeginOffer() {
    PackGroupSubSystem::Instance().OpenPackGroup(Shortcuts::FindOffer(offer));
    UIMainGroupController::RefreshUI();
}
// Differs from BeginOffer only in the second argument, which opens the group also where it has
// been opened before.
void BeginOfferAgain() {
    PackGroupSubSystem::Instance().OpenPackGroup(Shortcuts::FindOffer(offer), true);
    UIMainGroupController::RefreshUI();
}

void ChangeVideoShop() {
    Main().AdData.RVShopListOpenTime = 0;  // As on the next day.
    // Has to follow the reset of the time, so that the state is worked out from it. The open
    // window, if there is one, is told only after that.
    AdSubSystem::Instance().UpdateRVShopState();
    if (UIWindow* shop = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIRVShop))
        shop->Owner().Call("RefreshShopList", "");
    UIMainGroupController::RefreshUI();
}

// In time for the reminder.
void EndCoupons() {
    const auto& rules = AdDataConfigManager::Instance().GlobalData();
    // The shorter of the two times lies within both reminders: with 3600 and 600 seconds every
    // coupon ends in 600.
    const int seconds = std::min(rules.ShopCouponExpireTipTimeAtLobby, rules.ShopCouponExpireTipTimeAtShop);
    auto& coupons = Main().IAPData.ShopCoupons;
    for (int i = 0; i < int(coupons.Count()); ++i)
        coupons.Set(i, CommonUtils::GetUTCTime() + std::int64_t(seconds) * 1000);
}

void EndCard() {
    // Milliseconds in a day, in 64 bits so that the product is too. A tip day of 3 puts the end
    // 259,200,000 milliseconds from now.
    constexpr std::int64_t day = 86'400'000;
    Main().IAPData.MastercardEndTime =
        CommonUtils::GetUTCTime() + AdDataConfigManager::Instance().GlobalData().MasterCardExpireTipDay * day;
}

void GiveEffects() {
    auto& owned = Main().InventoryData.TileEffectInBag;
    // Goes through the types 0 to 2; a further type needs a higher bound here.
    for (int type = 0; type < 3; ++type)
        for (const auto* effect : HomeDataConfigManager::Instance().GetTileEffects(TileEffectType(type)))
            if (!owned.Contains(effect->id)) owned.Add(effect->id);
}

// Only hides; nothing here makes the object active again. A wrong path is logged and isn't an
// error of the option, so a step doesn't fail by it.
void HideObject() {
    SceneObject* object = SceneObject::FindActive(objectPath);
    if (object)
        object->SetActive(false);
    else
        CommonUtils::LogError("Can't find " + objectPath);
}

constexpr int hides = DebugOption::Hides;
// 4 | 1 = 5: usable only in a room, and the panel makes way for it.
constexpr int inRoom = DebugOption::InRoom | hides;

// Options for numbers come first, then the actions that use them. A Number made from a variable
// writes straight into it, while the jackpot count belongs to the save and goes through a get and
// a set of its own. Lambdas here read their variables at the click, so the latest typed number
// counts.
const DebugOption options[] = {
    {"PayCents", "设置付费美分", DebugOption::Number(payCents)},
    {"GuideID", "引导ID", DebugOption::Number(guide)},
    {"StoryID", "剧情ID", DebugOption::Number(story)},
    {"TileGroupID", "tilegroup id", DebugOption::Number(tiles)},
    {"PackGroupID", "PackGroup ID", DebugOption::Number(offer)},
    {"LevelIndex", "LevelIndex", DebugOption::Number(level)},
    {"LevelDifficulty", "LevelDifficulty", DebugOption::Number(DebugSwitches::DEBUG_DIFFCULTY)},
    {"SpinDebugRet", "轮盘DEBUG结果", DebugOption::Number(DebugSwitches::DEBUG_SPIN_RET)},
    {"Spin4Jackpot", "Spin4Jackpot数量",
     DebugOption::Number([] { return Main().Spin.SpinCount4Jackpot.Get(); },
                         [](int turns) { Main().Spin.SpinCount4Jackpot = turns; })},
    {"SceneObjectPath", "SceneObjectPath", DebugOption::Text(objectPath)},
    {"TestPay", "虚假付费", Pay, hides},
    {"ProfileConflictEvent", "存档冲突测试", RaiseConflict, hides},
    {"AccountLoginOtherDeviceEvent", "顶号测试",
     [] { EventManager::Instance().Trigger<AccountLoginOtherDeviceEvent>().Trigger(); }, hides},
    {"ShowLikeUs", "Likeus", Open(UINameConst::UILikeUs)},
    {"ShowFBLike", "FBLike", Open("Common/FBLike"), hides},
    {"ServerError", "服务器错误提示", DebugOption::Number([] { return 0; }, ServerCMD::ShowServerError)},
    {"Share", "分享链接", [] { ShareModel::Instance().SystemInvite(); }},
    {"DebugGuide", "触发新手引导", [] { GuideSubSystem::Instance().DebugStartGuide(guide); }, hides},
    {"APIManagerGetCofig", "GetConfig接口测试", AskServer},
    {"TestStory", "测试剧情", TellStory, hides},
    {"SendRoomRewardLetter", "发放当前房间宝箱邮件", SendLetters, DebugOption::InRoom},
    {"SendRoomSpecialNodes", "获得当前房间的特殊node", WinPlaces, DebugOption::InRoom},
    {"GetTileGroupOneTile", "获得牌组一张", GiveTile},
    {"ReviewRoom", "恢复旧样", [] { TheRoom().Return2Init(); }, inRoom},
    {"ReDecorRoom", "重现装修", [] { TheRoom().ReviewInstall(); }, inRoom},
    {"FinishCurRoom", "完成当前房间", Shortcuts::FurnishRoom, inRoom},
    {"ShowPackGroup", "显示礼包组", [] { Shortcuts::OpenOffer(offer); }, hides},
    {"ActivePackGroup", "激活礼包组", BeginOffer, hides},
    {"RefreshPackGroup", "重置礼包组进度", BeginOfferAgain, hides},
    {"ShowBluePrint", "显示蓝图", Open(UINameConst::UIBluePrint), inRoom},
    {"JumpLevel", "跳关（已赢LevelIndex关）", JumpLevel, hides},
    {"PlayLevel", "玩指定关卡", PlayLevel, hides},
    {"RefreshRVShopList", "刷新rvshoplist", ChangeVideoShop, hides},
    {"PopupDailyBonus", "每日奖励", Open(UINameConst::UIDailyBonus), hides},
    {"PopupPrivacyPolicy", "弹出PrivacyPolicy", Open("PrivacyPolicy"), hides},
    {"SetShopCouponExpire", "设置购买券过期", EndCoupons, hides},
    {"SetMastercardExpire", "设置Mastercard过期", EndCard, hides},
    {"ShowHideSceneObject", "隐藏指定节点", HideObject},
    {"ClearCurLevelRushProgress", "清空当前挑战关卡进度", ForgetRush, hides},
    {"AddCurLevelRushProgress", "增加当前挑战关卡进度",
     [] { M3().CurrentLevelRushProgress = M3().CurrentLevelRushProgress + 1; }},
    {"GiveAllTileEffects", "发放所有tile effect", GiveEffects, hides},
};
// Every name above must differ from those in the other tables too, or the constructor throws while
// the program starts.
const DebugOptions functions("功能测试 Function", options);

}  // namespace
