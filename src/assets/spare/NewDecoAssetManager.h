#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "assets/spare/ResObject.h"
#include "framework/Manager.h"

// Furniture that doesn't come with the game: each piece is fetched from the resource server when somebody
// wants to see it. A table from the server, by the name of the piece, tells which file that is.
class NewDecoAssetManager : public Manager<NewDecoAssetManager> {
public:
    // Answers once, perhaps inside the call: with the handle that it gives, or with none when the piece can't
    // be had. Whoever lets go of his handle before gets no answer.
    using Answer = std::function<void(ResObject* object)>;
    // A template.
    std::shared_ptr<ResObject> Load(const std::string& resKey, Answer callback);
    // A picture: a file of its own, or in a bundle.
    std::shared_ptr<ResObject> LoadJpeg(const std::string& resKey, Answer callback);

    // Fetches the file only, unless it is here.
    void Download(const std::string& resKey, std::function<void(bool ok)> callback);
    // Fetches the table of files when it has changed, and reads it.
    void DownPathFile(std::function<void(bool ok)> callback);
    // Opens the bundle of materials that all pieces share.
    void LoadDummyMaterialAssetBundle();

    // Gives up what nobody shows any more, but for those that were used last.
    void CleanUnusedAsset(int saveCount);
    // Deletes all fetched pieces. They are fetched anew in every run.
    void ClearDownloadDir();

    void Created() override;

private:
    using Reader = std::shared_ptr<AssetData> (*)(const std::string& filePath);

    std::shared_ptr<ResObject> LoadWith(Reader read, const std::string& resKey, Answer callback);
    void DownResources(const std::string& filePath, const std::string& md5,
                       std::function<void(bool ok)> callback);
    Routine CleanNowAndThen();

    std::map<std::string, std::shared_ptr<AssetData>> _allRes_;  // By the name of the piece.
};
