#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/data/Fields.h"

class SavedPart;
class SceneObject;
class StorageBase;

// Something of the running game as it is in this moment, and what it consists of. Rows lead into the game, so
// nobody keeps one: whoever wants to see or change something goes down from the root again.
struct InspectorRow {
    std::string name;
    std::string value = {};
    bool isSwitch = false;  // The value is "true" or "false".
    bool isList = false;    // Its parts are items, and there may be many.

    // Takes what somebody has typed; a text that can't be read changes nothing. None: it can only be read.
    std::function<void(const std::string& text)> write = {};
    std::function<std::vector<InspectorRow>()> parts = {};
    std::function<void(int size)> resize = {};  // Lists of plain values.
    // What may be missing is made by one of these, and taken away by the other.
    std::function<void()> add = {}, remove = {};

    // The parts, each with a name of its own.
    std::vector<InspectorRow> Parts() const;

    // A record or any other value that has a type.
    static InspectorRow Of(std::string name, const void* value, const ValueType& type);
    template <class T>
    static InspectorRow Of(std::string name, const T& value) {
        return Of(std::move(name), &value, TypeOf<T>());
    }
    // Something of this saved record. A change counts, and is saved.
    static InspectorRow Of(SavedPart& part, StorageBase& record);
    static InspectorRow Of(StorageBase& record);
    static InspectorRow Of(SceneObject& object);
};
