/*
 * Moves pictures between textures and files. Saving turns a texture into PNG bytes and writes
 * them; showing reads a file, decodes it and hands the texture to the image.
 */
#include "util/spare/ColorUtils.h"

#include <fstream>

#include "engine/data/FileReader.h"
#include "engine/data/Resources.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Image.h"
#include "util/spare/RenderTextureFactory.h"

bool ColorUtils::SaveTexture2DToPNG(const Texture& texture, const std::filesystem::path& file) {
    std::error_code error;
    create_directories(file.parent_path(), error);
    // An error in making the folder shows here, as the file can't be opened then. The flush comes
    // before the test, so that bytes still in the buffer count too.
    return bool(std::ofstream(file, std::ios::binary) << DuplicateTexture(texture) << std::flush);
}

bool ColorUtils::SaveRenderTextureToPNG(const RenderTexture& rt, const std::filesystem::path& contents,
                                        const std::string& pngName) {
    return rt.picture && SaveTexture2DToPNG(*rt.picture, contents / (pngName + ".png"));
}

std::string ColorUtils::DuplicateTexture(const Texture& source) { return source.Read().ToPng(); }

bool ColorUtils::SetImageTexture2D(const std::filesystem::path& imagePath, Image& image) {
    auto file = ReadByte(imagePath);
    const auto texture = file ? Texture::Decode(std::move(*file)) : nullptr;
    // A file that is missing or can't be decoded leaves the image as it was.
    if (texture) image.SetTexture(texture);
    return texture != nullptr;
}

bool ColorUtils::DeleteAllFile(const std::filesystem::path& folder) {
    if (!is_directory(folder)) return false;
    // Gathers the paths first, since deleting during the walk could upset the iterator. The
    // folders themselves stay.
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (!entry.is_directory()) files.push_back(entry.path());
    for (const auto& file : files) std::filesystem::remove(file);
    return true;
}

std::optional<std::string> ColorUtils::ReadByte(const std::filesystem::path& path) {
    return FileReader::Read(path);
}

std::optional<std::string> ColorUtils::ReadBytesFromExportFolder(const std::string& path) {
    return Resources::Read(path, ResourceKind::Text);
}
