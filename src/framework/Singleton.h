#pragma once

// Base of plain services that exist once: made at first use, on whatever thread that is, and kept to the end
// of the process. T keeps its constructor to itself and names Singleton<T> as its friend.
template <class T>
class Singleton {
public:
    static T& Instance() {
        static T instance;
        return instance;
    }
    Singleton(const Singleton&) = delete;

protected:
    Singleton() = default;
};
