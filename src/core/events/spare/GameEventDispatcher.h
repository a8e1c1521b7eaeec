#pragma once

#include <any>
#include <map>
#include <string>
#include <vector>

#include "framework/Manager.h"
#include "util/DebugUtil.h"

// A bus for calls with plain arguments: a listener hears of its key at once, inside the call. It must take
// the arguments that are dispatched; one that takes others is an error line.
class GameEventDispatcher : public Manager<GameEventDispatcher> {
public:
    template <class... A>
    void AddListener(const std::string& key, Callback<A...> callback) {
        ListenersMap_[key].push_back(std::move(callback));
    }
    template <class... A>
    void RemoveListener(const std::string& key, const Callback<A...>& callback) {
        std::erase_if(ListenersMap_[key], [&](const std::any& known) {
            const auto* same = std::any_cast<Callback<A...>>(&known);
            return same && *same == callback;
        });
    }
    template <class... A>
    void Dispatch(const std::string& key, A... arguments) {
        const auto now = ListenersMap_[key];
        for (const std::any& listener : now) {
            try {
                std::any_cast<Callback<A...>>(listener)(arguments...);
            } catch (const std::exception& error) {
                DebugUtil::LogError("{0}: {1}", key, error.what());
            }
        }
    }

private:
    std::map<std::string, std::vector<std::any>> ListenersMap_;
};
