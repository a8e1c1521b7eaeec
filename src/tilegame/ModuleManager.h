#pragma once

#include <memory>
#include <typeinfo>
#include <utility>
#include <vector>

// A part of the tile game that wants to be ticked.
class ModuleBase {
public:
    virtual ~ModuleBase() = default;

    virtual void Update(float elapsed) {}

    // ---- Spare: the game does without these ----

    void Enable() {
        if (!std::exchange(mEnabled_, true)) OnEnable();
    }
    void Disable() {
        if (std::exchange(mEnabled_, false)) OnDisable();
    }
    bool IsEnabled() const { return mEnabled_; }
    virtual void OnEnable() {}
    virtual void OnDisable() {}

private:
    bool mEnabled_ = false;
};

// The tile game's modules, in the order of their registration; one of each class.
class ModuleManager {
public:
    // Ticks all of them, enabled or not.
    void Update(float elapsed) {
        for (std::size_t i = 0; i < m_ModuleList_.size(); ++i) m_ModuleList_[i]->Update(elapsed);
    }

    // ---- Spare: the game does without these ----

    template <class T>
    T& RegisterModule() {
        if (T* known = FindModule<T>()) return *known;
        T& module = static_cast<T&>(*m_ModuleList_.emplace_back(std::make_unique<T>()));
        module.Enable();
        return module;
    }
    template <class T>
    T* FindModule() const {
        for (const auto& module : m_ModuleList_) {
            const ModuleBase& known = *module;
            if (typeid(known) == typeid(T)) return static_cast<T*>(module.get());
        }
        return nullptr;
    }
    void Clean() {
        for (const auto& module : m_ModuleList_) module->Disable();
    }

private:
    std::vector<std::unique_ptr<ModuleBase>> m_ModuleList_;
};
