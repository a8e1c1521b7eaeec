/*
 * Checks templates against a JSON list of component classes, without needing the classes
 * themselves. CheckTemplates lets a TemplateReader go through the paths; for each component the
 * reader calls `take`, which looks up the class and has a ComponentCheck compare the values with
 * the listed fields. What is wrong goes into the reader's list of faults and comes back through
 * its second callback, which adds the template's path. Nothing is thrown for a value that doesn't
 * fit, so the check goes on to the next one.
 */
#include "TemplateCheck.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/objects/SceneObject.h"

using Text = nlohmann::ordered_json;

namespace {

// Compares what a template says of one component with what the list says of its class.
class ComponentCheck {
public:
    // Only references are kept, so a check must not outlive the text and the list of faults it was
    // made with.
    ComponentCheck(const ComponentText& text, const IsThere& isThere, std::vector<JsonFault>& faults)
        : text_(text), isThere_(isThere), faults_(faults) {}

    // Goes by the names that the template gives, so a listed field that it leaves out is no fault.
    // Places grow with the depth: "size" inside "frame" becomes "frame.size".
    void Fields(const Text& values, const Text& fields, const std::string& place) {
        if (!values.is_object()) return Fault(place, "named values in braces are expected");
        for (const auto& [name, value] : values.items()) {
            const std::string deeper = place.empty() ? name : place + "." + name;
            if (const auto field = fields.find(name); field != fields.end())
                Value(value, *field, deeper);
            else
                Fault(deeper, "is not known here");
        }
    }

    // Moves lead to nodes that are there; events call what some component can do.
    void States(const Text& animator, const Text& classes) {
        // Fields has been over the same values before, so a wrong shape is passed over here
        // without a second message.
        if (!animator.is_object() || !animator.contains("states") || !animator["states"].is_object()) return;
        for (const auto& [name, state] : animator["states"].items()) {
            if (!state.is_object()) continue;
            for (const Text& move : state.value("moves", Text::array())) {
                // A move that is no object, or names no node, is looked up as "". The search
                // starts at the component's own node, while a field of the form "node" is searched
                // from the template's root.
                const std::string node = move.is_object() ? move.value("node", "") : "";
                if (!text_.node.Find(node))
                    Fault("states." + name, fmt::format("there is no node \"{}\"", node));
            }
            for (const Text& event : state.value("events", Text::array())) {
                // An event without a call leaves null here, which no list of methods holds unless
                // it lists null itself, so it is told as "nothing can be called null".
                const Text call = event.is_object() ? event.value("call", Text()) : Text();
                const bool isKnown = std::ranges::any_of(classes, [&](const Text& type) {
                    return std::ranges::count(type.value("methods", Text::array()), call) > 0;
                });
                if (!isKnown) Fault("states." + name, fmt::format("nothing can be called {}", call.dump()));
            }
        }
    }

private:
    // A form is either a text, which names a single value, or an object whose first key is the
    // kind and whose value says more: {"list": "number"} wants a list of numbers, {"numbers": 2}
    // takes [3, 4.5]. Lists, maps and records come back here for what they hold, so forms can be
    // nested. Null fits every form.
    void Value(const Text& value, const Text& form, const std::string& place) {
        if (value.is_null()) return;
        if (form.is_string()) return Single(value, form.get<std::string>(), place);
        const std::string kind = form.begin().key();
        const Text& inner = form.front();
        if (kind == "record") return Fields(value, inner, place);
        if (kind == "one of") {
            if (std::ranges::find(inner, value) == inner.end())
                Fault(place, fmt::format("{} is not one of {}", value.dump(), inner.dump()));
        } else if (kind == "numbers") {
            const bool fits = value.is_array() && value.size() == inner.get<std::size_t>() &&
                              std::ranges::all_of(value, [](const Text& item) { return item.is_number(); });
            if (!fits) Fault(place, fmt::format("{} numbers are expected", inner.dump()));
        } else if (kind == "list") {
            if (!value.is_array()) return Fault(place, "a list is expected");
            // Rows are counted from 1 for the reader: the second item of "points" is "points, row
            // 2".
            for (std::size_t i = 0; i < value.size(); ++i)
                Value(value[i], inner, fmt::format("{}, row {}", place, i + 1));
        } else if (kind == "map") {
            if (!value.is_object()) return Fault(place, "named values in braces are expected");
            for (const auto& [name, item] : value.items()) Value(item, inner, place + "." + name);
        }
    }

    // The forms that aren't texts return first; what gets past the is_string check can be read as
    // a string, which would throw for another type. A form without a rule of its own accepts any
    // text.
    void Single(const Text& value, const std::string& form, const std::string& place) {
        if (form == "true or false") return Expect(value.is_boolean(), place, form);
        if (form == "whole number") return Expect(value.is_number_integer(), place, "a whole number");
        if (form == "number") return Expect(value.is_number(), place, "a number");
        if (!value.is_string()) return Expect(false, place, "a text");
        const auto text = value.get<std::string>();
        Colour colour;
        if (form == "colour" && !ReadColour(text, colour)) Expect(false, place, "a colour like \"#FFF9EA\"");
        if (form == "node" && !text_.root.Find(text))
            Fault(place, fmt::format("there is no node \"{}\"", text));
        // An empty name stands for none and isn't looked up. An empty "node", in contrast, is
        // searched like any other.
        if ((form == "sprite" || form == "style" || form == "sound") && !text.empty() &&
            !isThere_(form, text))
            Fault(place, fmt::format("there is no {} \"{}\"", form, text));
    }

    void Expect(bool fits, const std::string& place, const std::string& what) {
        if (!fits) Fault(place, what + " is expected");
    }
    void Fault(const std::string& place, const std::string& message) { faults_.push_back({place, message}); }

    const ComponentText& text_;
    const IsThere& isThere_;
    std::vector<JsonFault>& faults_;
};

}  // namespace

std::vector<TemplateFault> CheckTemplates(const std::vector<std::string>& paths,
                                          const TemplateReader::Source& source, std::string_view components,
                                          const IsThere& isThere) {
    const Text classes = Text::parse(components);
    std::vector<TemplateFault> found;
    const auto take = [&](const ComponentText& text, std::vector<JsonFault>& faults) {
        // Without a known class there are no fields to compare with, so this one message is all
        // that is told of the component.
        const auto known = classes.find(text.className);
        if (known == classes.end()) return faults.push_back({"", "there is no such component"});
        const Text& fields = (*known)["fields"];
        Text values = Text::parse(text.fields);
        // A component may be written as a bare value, which then belongs to the first field in the
        // list: with fields that begin with "sprite", "ui_ok" is checked as {"sprite": "ui_ok"}.
        // This needs ordered_json, since plain json would sort the names.
        if (!values.is_object() && !fields.empty()) values = Text::object({{fields.begin().key(), values}});
        ComponentCheck check(text, isThere, faults);
        check.Fields(values, fields, "");
        if (text.className == "Animator") check.States(values, classes);
    };
    TemplateReader reader(source, take, [&](const std::string& path, const JsonFault& fault) {
        found.push_back({path, fault.place, fault.message});
    });
    for (const std::string& path : paths) reader.Read(path);
    return found;
}
