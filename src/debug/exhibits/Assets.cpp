// Pictures that come from elsewhere than the atlases, and the list of what is on its way.

#include <filesystem>

#include "assets/DownloadInfo.h"
#include "assets/FilePathTools.h"
#include "assets/spare/MapDownloadMgr.h"
#include "assets/spare/NewDecoAssetManager.h"
#include "assets/spare/OnlineImgManager.h"
#include "assets/spare/Texture2DManager.h"
#include "config/ConfigurationController.h"
#include "debug/exhibits/Exhibit.h"
#include "engine/objects/Template.h"
#include "engine/system/Program.h"
#include "engine/ui/Image.h"
#include "ui/popups/spare/UIPublicTextFlyController.h"
#include "util/PathManager.h"

namespace {

std::string IconFile() { return Program::Started().content.string() + "/Settings/Icon.png"; }

// The taps keep this Ref, and where an answer comes later they test it first, as the page may be
// closed by then.
Ref<Image> PictureIn(SceneObject& place) { return Templates::Create("Debug/Picture", &place)->Get<Image>(); }

const Exhibit fromFile{"Picture from a file", [](SceneObject& place) -> Exhibit::Tapped {
                           const Ref<Image> image = PictureIn(place);
                           // SetSprite gets a bare pointer, so the tap itself holds the icon for
                           // as long as the exhibit is there. The first tap shows it, the second
                           // takes it away.
                           return [image, icon = SpriteManager::Instance().Get(IconFile()),
                                   isShown = false]() mutable {
                               isShown = !isShown;
                               image->SetSprite(isShown ? icon.get() : nullptr);
                           };
                       }};

// The server for trial has one.
const Exhibit fromAddress{
    "Picture from an address", [](SceneObject& place) -> Exhibit::Tapped {
        const Ref<Image> image = PictureIn(place);
        return [image] {
            const std::string server = ConfigurationController::Instance().ResServerURL();
            const auto arrived = [image](const std::shared_ptr<const Sprite>& sprite) {
                if (image) image->SetSprite(sprite.get());
            };
            // Tested before anything is loaded, as without a server only "share/sunny_day.png"
            // would be left of the address.
            if (server.empty()) return UIPublicTextFlyController::Show("There is no server");
            // The path is joined on without a slash, so the server's address has to end with one.
            OnlineImgManager::Instance().LoadImage(server + "share/sunny_day.png",
                                                   OnlineImgManager::SpriteAnswer(arrived));
        };
    }};

// The server's part is played by a file that is here already.
const Exhibit furniture{"Furniture from the server", [](SceneObject& place) -> Exhibit::Tapped {
                            const Ref<Image> image = PictureIn(place);
                            // `piece` is empty at first and then keeps what LoadJpeg returned
                            // until the next tap replaces it, because the image is given only a
                            // bare pointer to the picture.
                            return [image, piece = std::shared_ptr<ResObject>()]() mutable {
                                auto& manager = NewDecoAssetManager::Instance();
                                const std::string file = "ui/remotedyn/icon.png";
                                // LoadJpeg is told no more than the name "icon". The copy and the
                                // entry under that name therefore have to be there before it is
                                // called.
                                FilePathTools::CopyFile(IconFile(), FilePathTools::GetBundleLoadPath(file));
                                GlobalData::g_pathFile.DicPathFile["icon"].path = file;
                                piece = manager.LoadJpeg("icon", [image](ResObject* object) {
                                    // Both are tested: the picture in the place may be gone, and
                                    // the answer may bring no object.
                                    if (image && object) image->SetSprite(object->GetPicture().get());
                                });
                            };
                        }};

// Counts one unit each 0.02 seconds, so a file of 40 takes about 0.8 seconds and one of 90 about
// 1.8. The routine has its own share in the file, which therefore lasts through the waits. Result
// and end are set together after the last unit, with no wait between them.
Routine Arrive(std::shared_ptr<DownloadInfo> file) {
    for (; file->downloadedSize < file->downloadSize; ++file->downloadedSize) co_await Seconds(0.02f);
    file->result = DownloadResult::Success;
    file->isFinished = true;
}

const Exhibit downloads{"List of downloads", [](SceneObject& place) -> Exhibit::Tapped {
                            const Ref<SceneObject> bar = Templates::Create("Debug/Downloads", &place);
                            return [bar] {
                                std::vector<std::shared_ptr<const DownloadInfo>> files;
                                // Each tap makes new files, as the counts of the earlier ones have
                                // already moved.
                                for (const int size : {40, 90}) {
                                    const auto file = std::make_shared<DownloadInfo>();
                                    file->downloadSize = size;
                                    files.push_back(file);
                                    MapDownloadMgr::Instance().Start(Arrive(file));
                                }
                                // The task gets the same objects as Arrive, but as const: Arrive
                                // counts them up, and the task can only read them. The bar is
                                // tested at each report, since downloads may outlast the page.
                                MapDownloadMgr::Instance().AddTask("rooms", files, [bar](float done) {
                                    if (bar) bar->GetAt<Image>("Fill")->filled = done;
                                });
                            };
                        }};

}  // namespace
