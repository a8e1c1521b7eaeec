#pragma once

#include <any>
#include <initializer_list>
#include <vector>

// What states and windows are given when they are entered or opened: a few values of any type. Objects that
// giver and taker share travel as std::shared_ptr.
class Args {
public:
    Args() = default;
    Args(std::initializer_list<std::any> values) : values_(values) {}

    std::size_t Count() const { return values_.size(); }

    // The value at this place; none when it is missing or of another type.
    template <class T>
    const T* Get(std::size_t index) const {
        return index < values_.size() ? std::any_cast<T>(&values_[index]) : nullptr;
    }
    template <class T>
    T Get(std::size_t index, T otherwise) const {
        const T* value = Get<T>(index);
        return value ? *value : otherwise;
    }

private:
    std::vector<std::any> values_;
};
