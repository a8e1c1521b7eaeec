#include "config/tables/formats/TableReader.h"

#include <fmt/format.h>

#include "assets/formats/BundleKey.h"
#include "engine/data/Resources.h"
#include "engine/system/Log.h"

namespace {

using Kind = ValueType::Kind;

// A section of a table: its name, and the list behind it. An optional one that is missing has none.
struct Section {
    std::string_view name;
    void* list = nullptr;
    const ValueType* type = nullptr;
};

std::vector<Section> SectionsOf(void* table, const ValueType& type) {
    std::vector<Section> sections;
    for (const Field& field : type.FieldsOf()) {
        Section section{field.name, field.at(table), field.type};
        if (section.type->kind == Kind::Optional) {
            if (!section.type->size(section.list)) continue;
            section.list = const_cast<void*>(section.type->at(section.list, 0, nullptr));
            section.type = &section.type->item();
        }
        if (section.type->kind == Kind::List) sections.push_back(section);
    }
    return sections;
}

// "all, row 3 (id 12)"
std::string PlaceOf(const Section& section, std::size_t row) {
    std::string place = fmt::format("{}, row {}", section.name, row + 1);
    if (section.type->item().kind != Kind::Record) return place;
    const void* record = section.type->at(section.list, row, nullptr);
    for (const Field& field : section.type->item().FieldsOf())
        if (field.name == "id") place += fmt::format(" (id {})", Json::Write(field.In(record), *field.type));
    return place;
}

// Shows every name of something else in the pack that a value holds.
void ShowNames(const void* value, const ValueType& type,
               const std::function<void(std::string_view kind, const std::string& name)>& show) {
    std::string_view key;
    switch (type.kind) {
        case Kind::Named:
            if (const std::string name = type.toText(value); !type.form.empty() && !name.empty())
                show(type.form, name);
            break;
        case Kind::Record:
            for (const Field& field : type.FieldsOf()) ShowNames(field.In(value), *field.type, show);
            break;
        case Kind::List:
        case Kind::Optional:
            for (std::size_t i = 0; i < type.size(value); ++i)
                ShowNames(type.at(value, i, &key), type.item(), show);
            break;
        default:
            break;
    }
}

// By their paths in small letters, as bundles know them.
std::map<std::string, Tables::FindFaults>& Registered() {
    static std::map<std::string, Tables::FindFaults> tables;
    return tables;
}

}  // namespace

void TableCheck::Read(std::string_view text, const JsonRules& rules) {
    std::vector<JsonFault> found;
    JsonRules gathering = rules;
    gathering.faults = &found;
    Json::Read(text, table_, type_, gathering);
    for (const JsonFault& fault : found) {
        faults_.push_back(fault.Text());
        if (fault.list) leftOut_.emplace(fault.list, fault.item);
    }
}

void TableCheck::LeaveOut(const void* list, std::size_t row, const std::string& fault) {
    leftOut_.emplace(list, row);
    for (const Section& section : SectionsOf(table_, type_))
        if (section.list == list) faults_.push_back(PlaceOf(section, row) + ": " + fault);
}

void TableCheck::Refuse(std::string fault) {
    isUseless_ = true;
    faults_.push_back(std::move(fault));
}

void TableCheck::FindNames() {
    for (const Section& section : SectionsOf(table_, type_))
        for (std::size_t row = 0; row < section.type->size(section.list); ++row)
            ShowNames(section.type->at(section.list, row, nullptr), section.type->item(),
                      [&](std::string_view kind, const std::string& name) {
                          if (!ThereIs(kind, name))
                              faults_.push_back(fmt::format("{}: there is no {} \"{}\"",
                                                            PlaceOf(section, row), kind, name));
                      });
}

void TableCheck::RemoveRows() {
    const auto sections = SectionsOf(table_, type_);
    for (auto row = leftOut_.rbegin(); row != leftOut_.rend(); ++row)
        for (const Section& section : sections)
            if (section.list == row->first) section.type->remove(section.list, row->second);
}

std::optional<std::string> Tables::ReadResource(const std::string& path) {
    const auto text = Resources::Read(path, ResourceKind::Table);
    if (text && !text->empty()) return text;
    Log::Error(fmt::format("Load {} error!", path.substr(path.rfind('/') + 1)));
    return {};
}

bool Tables::ReadText(const std::string& name, std::string_view text, TableCheck& check) {
    try {
        check.Read(text, {.textIsNumber = true});
        return true;
    } catch (const JsonError& error) {
        Log::Error(fmt::format("{}: {}", name, error.what()));
        return false;
    }
}

bool Tables::Report(const std::string& name, TableCheck& check) {
    for (const std::string& fault : check.faults_) Log::Error(fmt::format("{}: {}", name, fault));
    check.RemoveRows();
    return !check.isUseless_;
}

Tables::FindFaults Tables::Find(const std::string& path) {
    const auto found = Registered().find(BundleKey::NormalizePath(path));
    return found == Registered().end() ? nullptr : found->second;
}

TableRegistration::TableRegistration(const std::string& path, Tables::FindFaults findFaults) {
    Registered()[BundleKey::NormalizePath(path)] = findFaults;
}
