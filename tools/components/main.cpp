// Lists every registered component with the fields and methods that templates may name, and the names that
// settings may have. The packer checks both with it: it can't know what the game has, since the game isn't
// linked into it.

#include <cstdio>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/data/Settings.h"
#include "engine/objects/Component.h"

using Json = nlohmann::ordered_json;

namespace {

Json FieldsOf(const ValueType& record);

// "text", {"list": "int"}, {"record": {"id": "int"}}, {"one of": ["Left", "Right"]}
Json Form(const ValueType& type) {
    switch (type.kind) {
        case ValueType::Kind::Bool:
            return "true or false";
        case ValueType::Kind::Int:
            return "whole number";
        case ValueType::Kind::Float:
            return "number";
        case ValueType::Kind::Text:
            return "text";
        case ValueType::Kind::Numbers:
            return {{"numbers", type.count}};
        case ValueType::Kind::Named:
            return type.values.empty() ? Json(type.form) : Json{{"one of", type.values}};
        case ValueType::Kind::Record:
            return {{"record", FieldsOf(type)}};
        case ValueType::Kind::List:
            return {{"list", Form(type.item())}};
        case ValueType::Kind::Map:
            return {{"map", Form(type.item())}};
        case ValueType::Kind::Optional:
            return Form(type.item());
        case ValueType::Kind::Reference:
            return "node";
    }
    return nullptr;
}

Json FieldsOf(const ValueType& record) {
    Json fields = Json::object();
    for (const Field& field : record.FieldsOf()) {
        // In every component, texts of these names stand for something in the pack.
        static const std::map<std::string_view, const char*> named = {
            {"style", "style"}, {"m_Matrial", "style"}, {"sound", "sound"}};
        const auto name = field.type->kind == ValueType::Kind::Text ? named.find(field.name) : named.end();
        fields[std::string(field.name)] = name != named.end() ? Json(name->second) : Form(*field.type);
    }
    return fields;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: components FILE\n", stderr);
        return 2;
    }
    Json all = Json::object();
    for (const ComponentType* type : ComponentType::All()) {
        Json methods = Json::array();
        if (type->methods)
            for (const auto& method : *type->methods) methods.push_back(method.name);
        all[std::string(type->name)] = {{"fields", type->fields ? FieldsOf(*type->fields) : Json::object()},
                                        {"methods", methods}};
    }
    all["settings"] = {{"names", Settings::Names()}};
    std::ofstream(arguments[1]) << all.dump(1) << "\n";
}
