#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class Bundle;

// What kind of file a resource is; its ending follows from that, so callers never see a file name. Only a
// picture's path ends as its file does ("Atlases/UICommonAtlas.0.png"): there are several kinds.
enum class ResourceKind { Table, Template, Atlas, Picture, Sound, Text, Styles, Settings };

// Everything that the game is given: tables, templates, pictures, sounds, asked for by path
// ("Configs/Home/globaldata") through one loader.
namespace Resources {

// Where the plain files lie, until something else answers.
void SetFolder(std::filesystem::path folder);
// Asked before the plain files; none when it doesn't have the resource either.
using Source = std::function<std::optional<std::string>(const std::string& path, ResourceKind kind)>;
void SetSource(Source source);
// Asked next: the bundle in which the assets of this path's folder lie, or none.
using BundleFinder = std::function<std::shared_ptr<const Bundle>(const std::string& path)>;
void SetBundles(BundleFinder find);

// The bytes; none when there is no such resource. A path that leaves its folder is refused with an error
// line. Only the main thread asks: a bundle may have to be opened.
std::optional<std::string> Read(std::string_view path, ResourceKind kind);
bool Exists(std::string_view path, ResourceKind kind);
// The name of the file that holds a resource: its path with the ending of its kind.
std::string FileName(std::string_view path, ResourceKind kind);

// Whether a name from outside stays inside its folder: no absolute path, no "..", backslash or empty part.
bool IsSafePath(std::string_view path);

}  // namespace Resources
