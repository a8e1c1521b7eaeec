#pragma once

#include <memory>
#include <utility>
#include <vector>

// Keeps objects that nobody needs at the moment, a pool for each type. For the main thread alone.
class ObjectPool {
public:
    virtual ~ObjectPool() = default;

    // Lets go of half of what is free.
    virtual void Shrink() = 0;
    static void ShrinkAll();

protected:
    ObjectPool() { Pools().push_back(this); }

private:
    static std::vector<ObjectPool*>& Pools();
};

template <class T>
class ObjectPoolImp : public ObjectPool {
public:
    static ObjectPoolImp& Get() {
        static ObjectPoolImp pool;
        return pool;
    }

    // The one that came back last, as it was then; else a new one.
    std::unique_ptr<T> Alloc() {
        if (m_CachedObjects_.empty()) return std::make_unique<T>();
        std::unique_ptr<T> object = std::move(m_CachedObjects_.back());
        m_CachedObjects_.pop_back();
        return object;
    }
    void Free(std::unique_ptr<T> object) { m_CachedObjects_.push_back(std::move(object)); }
    void Shrink() override { m_CachedObjects_.resize(m_CachedObjects_.size() / 2); }

private:
    std::vector<std::unique_ptr<T>> m_CachedObjects_;
};
