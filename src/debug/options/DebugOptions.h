#pragma once

#include <functional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/data/Fields.h"

// Something that whoever works on the game looks up, changes or brings about. The panel shows it, and steps
// files use it by its name: "option LevelIndex 14" is what typing does, "option JumpLevel" what a click does.
struct DebugOption {
    using Action = std::function<void()>;
    // Asked whenever it is shown. Without `set` it can only be read.
    template <class T>
    struct Value {
        Value(std::function<T()> get, std::function<void(T)> set = {})
            : get(std::move(get)), set(std::move(set)) {}
        Value(T& variable) : get([&] { return variable; }), set([&](T value) { variable = value; }) {}

        std::function<T()> get;
        std::function<void(T)> set;
    };
    using Toggle = Value<bool>;
    using Number = Value<int>;
    using Text = Value<std::string>;

    // One of the names that an enum has for files.
    struct Choice : Text {
        template <class E>
        requires std::is_enum_v<E> Choice(E& variable)
            : Text([&] { return TypeOf<E>().toText(&variable); },
                   [&](const std::string& name) {
                       if (!TypeOf<E>().fromText(&variable, name))
                           throw std::invalid_argument("no such choice");
                   }),
              names(TypeOf<E>().values) {}

        std::span<const std::string_view> names;
    };

    enum Trait {
        Hides = 1,    // What it does is to be seen: the panel makes room.
        InLevel = 2,  // Does nothing elsewhere.
        InRoom = 4,
    };

    std::string_view name, label;
    std::variant<Action, Toggle, Number, Text, Choice> what;
    int traits = 0;

    bool IsUsable() const;
    // Clicks it, or writes a value into it. Throws a UsageError that says why that can't be done.
    void Use(const std::string& value = {}) const;
};

// A group of options: a table in a file of its own, and nothing else has to know of it.
//
//     const DebugOption options[] = {
//         {"ClearCoin", "清空Coin", [] { UserData::Instance().SetRes(ResourceId::Coin, 0); }},
//     };
//     const DebugOptions purse("背包 Purse", options);
class DebugOptions {
public:
    DebugOptions(std::string_view group, std::span<const DebugOption> options);

    const std::string_view group;
    const std::span<const DebugOption> options;

    static const std::vector<const DebugOptions*>& All();
    // The option of this name, or none.
    static const DebugOption* Find(std::string_view name);
};
