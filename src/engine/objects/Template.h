#pragma once

#include <memory>
#include <string_view>

class SceneObject;

// Windows, list cells, effects and scenes are trees of named nodes in files. content/README.md tells their
// form.
namespace Templates {

// Puts a template on stage, below a parent or at the top; none, with an error line, when it can't be read.
// Its components exist when the first of them is created, and Created has run for all on return.
SceneObject* Create(std::string_view path, SceneObject* parent = nullptr);
// The tree itself, behind the stage, for those who make many copies of it; none as with Create.
std::shared_ptr<const SceneObject> Find(std::string_view path);
// Puts the nodes below the root on stage instead, each at the top. That is how a scene opens.
bool CreateNodes(std::string_view path);
bool Exists(std::string_view path);
// Reads a template now, so that making the first one later takes no time; false, with an error line, when it
// can't be.
bool Prepare(std::string_view path);
// Forgets the read files, so that changed ones are read anew.
void ClearCache();

}  // namespace Templates
