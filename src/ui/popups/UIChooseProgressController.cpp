#include "ui/popups/UIChooseProgressController.h"

#include <tuple>

#include "config/localization/LocalizationManager.h"
#include "engine/data/Json.h"
#include "engine/ui/Touch.h"
#include "protocol/profile.pb.h"
#include "scenes/TovelingDataUtils.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageAmount.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"

namespace {

REGISTER_WINDOW(UIChooseProgressController);

constexpr const char *serverSide = "Root/UI/Middle/LeftGroup", *localSide = "Root/UI/Middle/RightGroup";

// The few fields of a save that are shown, under their names there.
struct Amount {
    float _vc0 = 0;
    int _vc1 = 0;
    FIELDS(Amount, _vc0, _vc1)
};
struct Common {
    std::int64_t updatedAt = 0, playedAt = 0;
    int deeds = 0, playedDeeds = 0;
    FIELDS(Common, updatedAt, playedAt, deeds, playedDeeds)
};
struct Levels {
    int played_level_count = 0;
    FIELDS(Levels, played_level_count)
};
struct Wallet {
    bool mergedDiamond = false;
    Amount tovelingDiamond;
    int diamond = 0;
    FIELDS(Wallet, mergedDiamond, tovelingDiamond, diamond)
};
struct Save {
    Common StorageCommon;
    Levels StorageM3Game;
    Wallet StorageTovel;
    FIELDS(Save, StorageCommon, StorageM3Game, StorageTovel)
};

// As the player's "Play" says it.
std::string NextLevel(const ChooseProgressData& progress) {
    return std::to_string(std::int64_t(progress.Level) + 1);
}

}  // namespace

ChooseProgressData::ChooseProgressData(const std::string& json) {
    std::vector<JsonFault> faults;  // One wrong value costs no other.
    Save save;
    try {
        Json::Read(json, &save, TypeOf<Save>(), {.faults = &faults, .textIsNumber = true});
    } catch (const std::exception&) {
        save = {};
    }
    Level = save.StorageM3Game.played_level_count;
    // A game that is open saves all the time. Older ones say no more than that, and pass on what a newer one
    // has said before them.
    const Common& common = save.StorageCommon;
    const bool isPlayedAtNew = common.playedAt != 0 && common.playedDeeds == common.deeds;
    Time = isPlayedAtNew ? common.playedAt : common.updatedAt;
    Deeds = common.deeds;
    const Wallet& wallet = save.StorageTovel;
    DiamoNum = wallet.mergedDiamond
                   ? StorageAmount::Sum(wallet.tovelingDiamond._vc0, wallet.tovelingDiamond._vc1)
                   : wallet.diamond;
}

void UIChooseProgressController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    shown_ = this;
    for (const bool usesServer : {true, false}) {
        const std::string button = std::string(usesServer ? serverSide : localSide) + "/Button/";
        BindEvent(button + "Further", Bound(this, [=, this] { Choose(usesServer); }));
        BindEvent(button + "Other", Bound(this, [=, this] { AskAgain(usesServer); }));
    }
}

void UIChooseProgressController::SetData(std::shared_ptr<const Profile> serverProfile) {
    serverProfile_ = std::move(serverProfile);
    const ChooseProgressData server(serverProfile_->json()), local(StorageManager::Instance().ToJson());
    // A device that lies open at home has the later time, too.
    const auto reach = [](const ChooseProgressData& data) {
        return std::tuple(data.Level, data.Deeds, data.Time);
    };
    const bool isServerFurther = reach(server) > reach(local);
    furthestLevel_ = NextLevel(isServerFurther ? server : local);
    Show(serverSide, server, isServerFurther);
    Show(localSide, local, !isServerFurther);
}

void UIChooseProgressController::Show(const std::string& side, const ChooseProgressData& progress,
                                      bool isFurther) {
    SetText(side + "/TextUsaLeve", LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                       "&key.UI_choose_level", NextLevel(progress)));
    SetText(side + "/Count/Count", std::to_string(progress.DiamoNum));
    SetText(side + "/TextTime", TimeUtils::DateAndTime(progress.Time));
    CommonUtils::SetVisible(GetItem(side + "/Button/Further"), isFurther);
    CommonUtils::SetVisible(GetItem(side + "/Button/Other"), !isFurther);
}

// The home that he gives up is gone on all his devices, and a finger slips easily. A second tap finds "yes"
// where the first one was, so it doesn't count.
void UIChooseProgressController::AskAgain(bool usesServer) {
    const auto& texts = LocalizationManager::Instance();
    CommonUtils::OpenCommonConfirmWindow(
        {.TitleText = "UI_choose_progress_title",
         .DescString = texts.GetLocalizedStringWithFormat("&key.UI_choose_progress_sure", furthestLevel_),
         .OKButtonText = texts.GetLocalizedString("&key.UI_choose_progress_take"),
         .OKCallback = Bound(this, [=, this] { Choose(usesServer); }),
         .HasCancelButton = true});
    Touch::LetLook();
}

// Progress that can't be read takes nobody's place, and the choice stays open.
void UIChooseProgressController::Choose(bool usesServer) {
    if (!StorageManager::Instance().ResolveProfileConfict(*serverProfile_, usesServer)) {
        return CommonUtils::OpenCommonConfirmWindow(
            {.TitleText = "UI_panel_small_title_notice_text",
             .DescString =
                 LocalizationManager::Instance().GetLocalizedString("&key.UI_choose_progress_unreadable")});
    }
    CloseWindowWithinUIMgr(true, [] { TovelingDataUtils::Instance().BackToLogin(); });
}
