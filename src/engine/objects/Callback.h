#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/objects/Ref.h"

// A function tied to the object that wants it: once the object is gone, calls do nothing. Made by Bound.
template <class F>
struct BoundCall {
    Ref<const Object> owner;
    F run;

    template <class... A>
    void operator()(A&&... arguments) const {
        if (owner) run(std::forward<A>(arguments)...);
    }
};

// One of an object's own operations, which can be compared: the same object and operation are equal.
template <class T, class M>
struct MemberCall {
    T* object;
    M operation;

    template <class... A>
    void operator()(A&&... arguments) const {
        (object->*operation)(std::forward<A>(arguments)...);
    }
    bool operator==(const MemberCall&) const = default;
};

// Binds an answer that comes later to the object that waits for it:
//     Send(request, Bound(this, [this](const Answer& answer) { Show(answer); }));
//     events.Add("COIN_CHANGED", Bound(this, &CoinBar::OnCoins));
template <class T, class F>
auto Bound(T* owner, F run) {
    if constexpr (std::is_member_function_pointer_v<F>)
        return BoundCall<MemberCall<T, F>>{owner, {owner, run}};
    else
        return BoundCall<F>{owner, std::move(run)};
}

// Something to call later, perhaps bound to an object. Two are equal when both name the same operation of
// the same object, so a listener can be removed by value; a lambda is equal to nothing, not even itself.
template <class... A>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class F>
    requires(!std::is_same_v<std::remove_cvref_t<F>, Callback> && std::is_invocable_v<F&, A...>)
        Callback(F run)
        : run_(std::move(run)) {}

    template <class F>
    requires std::is_invocable_v<const F&, A...> Callback(BoundCall<F> call)
        : owner_(call.owner), run_(std::move(call.run)) {
        if constexpr (requires(const F& a) { a == a; }) {
            same_ = [](const Callback& a, const Callback& b) {
                const F* x = a.run_.template target<F>();
                const F* y = b.run_.template target<F>();
                return x && y && *x == *y;
            };
        }
    }

    // Calls it, unless its object is gone. An empty one does nothing.
    void operator()(A... arguments) const {
        if (!*this) return;
        auto run = run_;  // The call may replace or destroy this very callback.
        run(std::forward<A>(arguments)...);
    }

    // Whether there is something to call.
    explicit operator bool() const { return run_ && !IsGone(); }
    // Whether the object it was bound to has gone.
    bool IsGone() const { return owner_.WasSet() && !owner_; }

    bool operator==(const Callback& other) const { return same_ && other.same_ && same_(*this, other); }

private:
    Ref<const Object> owner_;
    std::function<void(A...)> run_;
    bool (*same_)(const Callback&, const Callback&) = nullptr;
};

// Reports an error that left foreign code, in one line with the place; then the caller goes on.
void LogCaught(const char* where);

// The listeners of one occasion, called in the order in which they were added. Each is guarded by itself:
// one that fails is logged, and the others are called all the same. Listeners may add and remove
// listeners, or destroy the signal's owner, in the middle of a call.
template <class... A>
class Signal {
public:
    void Add(Callback<A...> listener) {
        if (listener) listeners_.push_back(std::move(listener));
    }
    void Remove(const Callback<A...>& listener) { std::erase(listeners_, listener); }
    void Clear() { listeners_.clear(); }
    bool Empty() const { return listeners_.empty(); }

    void operator()(A... arguments) {
        std::erase_if(listeners_, [](const Callback<A...>& listener) { return listener.IsGone(); });
        const auto now = listeners_;
        for (const auto& listener : now) {
            try {
                listener(arguments...);
            } catch (...) {
                LogCaught("a listener");
            }
        }
    }

private:
    std::vector<Callback<A...>> listeners_;
};
