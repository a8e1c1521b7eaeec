/*
 * Walks tables by the descriptions of their types, so the same code reads, checks and cleans
 * records of different shapes. Faults are gathered as texts, and a row at fault is noted as a
 * place: the address of its list and its index there. Rows stay put until Report() removes them,
 * because an earlier removal would shift the indices of others. The order is therefore reading,
 * checking, reporting. A registry by path finds the check for a table whose type the caller
 * doesn't know.
 */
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
    // The list's own address inside the table's record, the same that Rows() puts into row_;
    // places are matched by it.
    void* list = nullptr;
    const ValueType* type = nullptr;
};

std::vector<Section> SectionsOf(void* table, const ValueType& type) {
    std::vector<Section> sections;
    for (const Field& field : type.FieldsOf()) {
        Section section{field.name, field.at(table), field.type};
        if (section.type->kind == Kind::Optional) {
            if (!section.type->size(section.list)) continue;
            // at() gives a const pointer, but RemoveRows() later changes the list through this
            // one.
            section.list = const_cast<void*>(section.type->at(section.list, 0, nullptr));
            section.type = &section.type->item();
        }
        if (section.type->kind == Kind::List) sections.push_back(section);
    }
    return sections;
}

// "all, row 3 (id 12)"
std::string PlaceOf(const Section& section, std::size_t row) {
    // Counted from 1: index 2 is shown as row 3.
    std::string place = fmt::format("{}, row {}", section.name, row + 1);
    if (section.type->item().kind != Kind::Record) return place;
    const void* record = section.type->at(section.list, row, nullptr);
    for (const Field& field : section.type->item().FieldsOf())
        if (field.name == "id") place += fmt::format(" (id {})", Json::Write(field.In(record), *field.type));
    return place;
}

// Shows each single value of a column.
void ShowValues(const void* value, const ValueType& type,
                const std::function<void(const void* value, const ValueType& type)>& show) {
    // Goes down through lists and optionals to the values inside: a list of three numbers gives
    // three calls, an empty optional none, so a value missing there breaks no limit.
    if (type.kind != Kind::List && type.kind != Kind::Optional) return show(value, type);
    std::string_view key;
    for (std::size_t i = 0; i < type.size(value); ++i) ShowValues(type.at(value, i, &key), type.item(), show);
}

// By their paths in small letters, as bundles know them.
std::map<std::string, TableRegistration::Faults>& Registered() {
    // Built at the first call: registrations are global objects of other .cpp files, which may be
    // constructed before the globals of this one.
    static std::map<std::string, TableRegistration::Faults> tables;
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
        // A fault without a list belongs to no row and stays a mere message.
        if (fault.list) leftOut_.emplace(fault.list, fault.item);
    }
}

std::string_view TableCheck::NameOf(const void* section) const {
    const auto sections = SectionsOf(table_, type_);
    // The section has to be a list of this very table, since the search is expected to find it.
    return std::ranges::find(sections, section, &Section::list)->name;
}

// Outside of Rows() row_ is null and matches no section: the place stays empty, and the fault is
// listed without leaving out a row. For a row that is already left out the game lists nothing
// more, while makers get each further fault.
void TableCheck::LeaveOut(const Place& row, const std::string& fault) {
    std::string place;
    for (const Section& section : SectionsOf(table_, type_))
        if (section.list == row.first) place = PlaceOf(section, row.second) + ": ";
    // In the game one fault is enough to leave it out.
    if (!place.empty() && !leftOut_.insert(row).second && !IsForMakers()) return;
    faults_.push_back(place + fault);
}

void TableCheck::ExpectWithin(const Limits& limits, const void* row, const ValueType& type) {
    const auto column = std::ranges::find(type.FieldsOf(), limits.column, &Field::name);
    // A slip in the code, not in the table: Rows() catches only std::invalid_argument, so this
    // passes through it instead of costing a row.
    if (column == type.FieldsOf().end())
        throw std::logic_error(fmt::format("limits of an unknown column: {}", limits.column));
    ShowValues(column->In(row), *column->type, [&](const void* value, const ValueType& type) {
        // Going by way of text spares a case for each type of number. Where the text doesn't begin
        // as a number, std::stod throws std::invalid_argument, which Rows() makes a fault of the
        // row.
        const double number = std::stod(Json::Write(value, type));
        // Both limits are allowed themselves: with Limits::Present 1 passes and 0 doesn't.
        Expect(number >= limits.smallest && number <= limits.largest, "{}: {} isn't between {} and {}: {}",
               limits.column, number, limits.smallest, limits.largest, limits.otherwise);
    });
}

void TableCheck::FindNames() {
    for (const Section& section : SectionsOf(table_, type_))
        for (std::size_t i = 0; i < section.type->size(section.list); ++i) {
            if (section.type->item().kind != Kind::Record) continue;
            // Set here as Rows() does it, so that Expect() and ExpectThere() blame this row.
            row_ = {section.list, i};
            const void* row = section.type->at(section.list, i, nullptr);
            for (const Field& column : section.type->item().FieldsOf())
                ShowValues(column.In(row), *column.type, [&](const void* value, const ValueType& type) {
                    if (type.form.empty() || type.kind == Kind::Named) return;
                    const std::string name = type.kind == Kind::Text ? *static_cast<const std::string*>(value)
                                                                     : Json::Write(value, type);
                    // Tested before the folder is put in front, which would hide that the name is
                    // empty. A 0 counts as naming nothing, too.
                    if (name.empty() || name == "0")
                        Expect(type.canBeEmpty, "{}: it is missing", column.name);
                    else
                        ExpectThere(column.name, type.form, std::string(type.folder) + name);
                });
        }
}

void TableCheck::RemoveRows() {
    const auto sections = SectionsOf(table_, type_);
    // The set is sorted by list and then by index, so going backwards removes the later rows of a
    // list first. With rows 1 and 3 left out, removing 1 first would move the other to index 2,
    // and the wrong row would go.
    for (auto row = leftOut_.rbegin(); row != leftOut_.rend(); ++row)
        for (const Section& section : sections)
            if (section.list == row->first) section.type->remove(section.list, row->second);
}

std::optional<std::string> Tables::ReadResource(const std::string& path) {
    const auto text = Resources::Read(path, ResourceKind::Table);
    if (text && !text->empty()) return text;
    // Shows only what follows the last slash. Without one, rfind() gives npos, and adding 1 wraps
    // it to 0, so the whole path is shown.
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
    // Has to come after the checks, and once only: afterwards the indices in leftOut_ no longer
    // fit the shortened lists.
    check.RemoveRows();
    return !check.isUseless_;
}

std::vector<std::string> Tables::FaultsAt(const std::string& path, std::string_view text,
                                          const TableCheck::IsThere& isThere) {
    const auto found = Registered().find(BundleKey::NormalizePath(path));
    return found == Registered().end() ? std::vector<std::string>() : found->second(text, isThere);
}

TableRegistration::TableRegistration(const std::string& path, Faults faults) {
    // Stored under the normalized path, as FaultsAt() looks it up. A second registration of the
    // same path replaces the first.
    Registered()[BundleKey::NormalizePath(path)] = faults;
}
