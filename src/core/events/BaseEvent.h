#pragma once

#include <any>
#include <string>
#include <vector>

// A notice on the game's main bus, known by its key: "COIN_CHANGED". Each kind with a payload is a class of
// its own that fixes the key.
class BaseEvent {
public:
    explicit BaseEvent(std::string type) : type(std::move(type)) {}
    BaseEvent(std::string type, std::vector<std::any> datas)
        : type(std::move(type)), datas(std::move(datas)) {}
    virtual ~BaseEvent() = default;

    std::string type;
    std::vector<std::any> datas;
};

// The notice for whoever needs no class: a few plain values.
class EventData : public BaseEvent {
public:
    EventData() : BaseEvent("EmptyEventData") {}

    std::any Data;
    int Integer = 0;
    bool Boolean = false;
    std::vector<int> Integers;
    std::vector<float> Floats;
};
