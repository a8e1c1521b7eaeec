#pragma once

#include <memory>
#include <stdexcept>
#include <type_traits>

// Whatever others may still think of after it has gone: scene objects, components, and plain classes
// that lend out callbacks. It counts as gone from the moment of its destruction, even while its memory
// is kept to the end of the frame.
class Object {
public:
    Object() : alive_(std::make_shared<bool>(true)) {}
    virtual ~Object() { *alive_ = false; }
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    bool IsGone() const { return !*alive_; }

protected:
    // From here on every Ref to this object reads as empty.
    void MarkGone() { *alive_ = false; }

private:
    template <class T>
    friend class Ref;
    std::shared_ptr<bool> alive_;
};

// What a step gets that uses an empty Ref: an error that is logged, while the game goes on.
class GoneError : public std::logic_error {
public:
    GoneError() : std::logic_error("the object is gone") {}
};

// A weak handle: it never keeps its object alive, and reads as empty once the object is gone. Keep these
// in members, lambdas and across waits; a raw pointer never outlives the statement that fetched it.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object) {
        if (object) alive_ = static_cast<const Object*>(object)->alive_;
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(other.Get()) {}

    // The object, or none once it is gone.
    T* Get() const { return alive_ && *alive_ ? object_ : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &Checked(); }
    T& operator*() const { return Checked(); }

    // Whether this handle was ever given an object, gone or not.
    bool WasSet() const { return alive_ != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    T& Checked() const {
        T* object = Get();
        if (!object) throw GoneError();
        return *object;
    }

    T* object_ = nullptr;
    std::shared_ptr<bool> alive_;
};
