#pragma once

#include <cstddef>
#include <functional>
#include <initializer_list>
#include <new>
#include <span>
#include <type_traits>
#include <utility>

namespace toolkit {

/// Allocates memory that is freed with the frame being built. `destroy`, if any, is called on the memory first.
void* frame_allocate(size_t size, size_t alignment, void (*destroy)(void*));

template <class T, class... Arguments>
T* frame_new(Arguments&&... arguments)
{
    void (*destroy)(void*) = nullptr;
    if constexpr (!std::is_trivially_destructible_v<T>)
        destroy = [](void* object) { static_cast<T*>(object)->~T(); };
    return new (frame_allocate(sizeof(T), alignof(T), destroy)) T(std::forward<Arguments>(arguments)...);
}

template <class Signature>
class Fn;

/// A function in the memory of a frame: two words, cheap to copy, destroyed with the frame. For a longer life use a
/// `std::function`, which converts to `Fn`. A lambda may leave out all of its parameters.
template <class R, class... Parameters>
class Fn<R(Parameters...)> {
public:
    Fn() = default;

    template <class F>
    requires(!std::is_same_v<F, Fn> && (std::is_invocable_r_v<R, F&, Parameters...> || std::is_invocable_r_v<R, F&>))
        Fn(F function)
    {
        if (is_empty(function))
            return;
        object_ = frame_new<F>(std::move(function));
        call_ = [](void* object, [[maybe_unused]] Parameters... arguments) {
            if constexpr (std::is_invocable_v<F&, Parameters...>)
                return static_cast<R>((*static_cast<F*>(object))(std::forward<Parameters>(arguments)...));
            else
                return static_cast<R>((*static_cast<F*>(object))());
        };
    }

    explicit operator bool() const { return call_ != nullptr; }
    R operator()(Parameters... arguments) const { return call_(object_, std::forward<Parameters>(arguments)...); }

private:
    static bool is_empty(auto const&) { return false; }
    template <class S>
    static bool is_empty(std::function<S> const& function)
    {
        return !function;
    }
    template <class S>
    static bool is_empty(Fn<S> const& function)
    {
        return !function;
    }

    void* object_ = nullptr;
    R (*call_)(void*, Parameters...) = nullptr;
};

/// A parameter that takes a vector, an array or a list in braces. The callee copies what it keeps.
template <class T>
struct Items : std::span<T const> {
    using std::span<T const>::span;
    Items(std::span<T const> items) : std::span<T const>(items) {}
    Items(std::initializer_list<T> items) : std::span<T const>(items.begin(), items.size()) {}
};

} // namespace toolkit
