#include "engine/draw/Material.h"

#include "engine/system/Pending.h"

namespace {

REGISTER_COMPONENT(Material);

}  // namespace

void Material::Set(const std::string& name, Value value) { Pending("Material::Set"); }

Material::Value Material::Get(const std::string& name) const { return Pending("Material::Get", Value{}); }
