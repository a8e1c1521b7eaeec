// The look that comes with the tiles that the player has chosen.

#include "levelwindows/hud/UIGameMainController.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Label.h"
#include "engine/ui/Image.h"
#include "home/formats/HomeTable.h"
#include "tilegame/board/Props.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

// Whatever the skin leaves empty stays as it is.
void UIGameMainController::ApplySkin() {
    // Runs when the window opens, not for each level, so both target panels have to be dressed
    // here.
    const SkinDataJson* skin = InventorySubSystem::Instance().CurSkin();
    if (!skin) return;

    // A panel or a button is a picture with others on it.
    const auto dress = [this](const char* path, const std::string& atlas, const std::string& image) {
        const SceneObject* object = image.empty() ? nullptr : GetItem(path);
        // Only the first picture found gets the new image, and the others on it keep theirs.
        const auto images = object ? object->GetAll<Image>() : std::vector<Image*>();
        if (!images.empty()) UIUtils::SetAtlasImage(images.front(), atlas, image);
    };
    const auto dressFrom = [&](const char* path, const std::string& text) {
        // Such a text names an atlas and an image with a comma between them. Without a comma there
        // is nothing to split, and the picture stays.
        if (text.find(',') == text.npos) return;
        const auto [atlas, image] = CommonUtils::Parse2Res(text);
        dress(path, atlas, image);
    };
    const auto colour = [this](const char* path, const std::string& text) {
        Colour colour;
        // The skin gives its colours without the "#". If the text can't be read as a colour, the
        // label isn't even looked up.
        Label* label = ReadColour("#" + text, colour) ? GetItem<Label>(path) : nullptr;
        if (!label) return;
        // A size of 0 means that the style decides. The style is replaced on the next line, so its
        // size is written into the label first: if the old style says 30, the label keeps 30.
        if (label->size == 0) label->size = TextStyle::Find(label->style).size;
        label->style = "White";  // A label's colour tints its letters.
        label->colour = colour;
    };

    dressFrom("Root/LeftGroup/UITarget/UIBg", skin->ui_bg);
    dressFrom("Root/LeftGroup/UITargetWithBox/UIBg1", skin->ui_bg1);
    dressFrom("Root/LeftGroup/UITargetWithBox/UIBg2", skin->ui_bg2);
    colour("Root/LeftGroup/UILevelInfo/Text", skin->uilevelinfo_text);
    for (const char* button : {"Root/RightGroup/StopButton/Face", "Root/RightGroup/SoundButton/OpenIcon",
                               "Root/RightGroup/MusicButton/OpenIcon"})
        dressFrom(button, skin->pause_img);
    // Which of the two panels is shown is decided only when a level is entered.
    for (const std::string panel : {"Root/LeftGroup/UITarget", "Root/LeftGroup/UITargetWithBox"}) {
        colour((panel + "/TextHint").c_str(), skin->texthint);
        dress((panel + "/TopGroup/MatchGroup/Icon").c_str(), "UITileAtlas", skin->tile_icon);
    }
    dress("Root/LeftGroup/Icon", "UITileAtlas", skin->logo);
    for (const Prop& prop : Props())
        if (prop.button) dress((std::string(prop.button) + "/Face").c_str(), "UITileAtlas", skin->item_bg);
    // The colour goes to all pictures inside each "CloseIcon", unlike the images above, which go
    // to one.
    if (Colour closed; ReadColour("#" + skin->closeColor, closed))
        for (const char* button : {"Root/RightGroup/SoundButton", "Root/RightGroup/MusicButton"})
            for (Image* image : GetItem("CloseIcon", GetItem(button))->GetAll<Image>())
                image->colour = closed;
}
