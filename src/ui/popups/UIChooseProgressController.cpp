#include "ui/popups/UIChooseProgressController.h"

#include <tuple>

#include "config/localization/LocalizationManager.h"
#include "engine/data/Json.h"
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
    for (const char* look : {"/Button/Further", "/Button/Other"}) {
        BindEvent(std::string(serverSide) + look, Bound(this, [this] { Choose(true); }));
        BindEvent(std::string(localSide) + look, Bound(this, [this] { Choose(false); }));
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
    Show(serverSide, server, isServerFurther);
    Show(localSide, local, !isServerFurther);
}

void UIChooseProgressController::Show(const std::string& side, const ChooseProgressData& progress,
                                      bool isFurther) {
    const std::int64_t next = std::int64_t(progress.Level) + 1;  // As his "Play" says it.
    SetText(side + "/TextUsaLeve", LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                       "&key.UI_choose_level", std::to_string(next)));
    SetText(side + "/Count/Count", std::to_string(progress.DiamoNum));
    SetText(side + "/TextTime", TimeUtils::DateAndTime(progress.Time));
    CommonUtils::SetVisible(GetItem(side + "/Button/Further"), isFurther);
    CommonUtils::SetVisible(GetItem(side + "/Button/Other"), !isFurther);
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
