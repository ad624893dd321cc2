#pragma once
#include <span>
#include <string_view>
#include <type_traits>

#include "engine/core/Object.h"
#include "engine/core/TypeName.h"

// A coroutine outlives its call, and with it whatever it only borrows. These rules turn that into errors of the
// compiler.

namespace detail {
template <class T>
constexpr bool IsBorrowed = std::is_reference_v<T> || std::is_same_v<T, std::string_view>;
template <class T, size_t Length>
constexpr bool IsBorrowed<std::span<T, Length>> = true;

template <class T>
constexpr bool IsLambda = WholeTypeName<T>().starts_with("(lambda at ");

/// A member function's object looks like a first parameter. Values of the libraries and containers are never one.
template <class Parameter, class T = std::remove_cvref_t<Parameter>>
consteval bool MayBeThis() {
  if constexpr (std::is_lvalue_reference_v<Parameter> && std::is_class_v<T>) {
    if constexpr (IsLambda<T> || !WholeTypeName<T>().contains('<')) {
      return true;
    } else {
      return std::is_base_of_v<Object, T>;
    }
  }
  return false;
}

template <class... Parameters>
constexpr bool OwnsItsParameters = true;
template <class First, class... Others>
constexpr bool OwnsItsParameters<First, Others...> =
    (!IsBorrowed<First> || MayBeThis<First>()) && (!IsBorrowed<Others> && ...);

// A lambda's captures lie in the lambda, not in its coroutine. So each such coroutine brings a call of the forbidden
// function below. Whoever keeps the lambda alive says so by `KeptLambda`, which gives that function an empty body: the
// call vanishes. One that remains is the error.
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wundefined-internal"
#pragma clang diagnostic ignored "-Wundefined-inline"
template <class Lambda>
struct CoroutineLambda {
  inline friend __attribute__((error(
      "a coroutine lambda with captures goes to Run, Kept, or Subscribe with an owner"))) void Keep(CoroutineLambda);
};
#pragma clang diagnostic pop

template <class Lambda>
struct KeptLambda : CoroutineLambda<Lambda> {
  [[gnu::always_inline]] friend void Keep(CoroutineLambda<Lambda>) {}
  KeptLambda() { Keep(CoroutineLambda<Lambda>()); }
};

/// A function, since those are looked into last, when the lambda's captures are known.
template <class Lambda>
[[gnu::used]] void CheckCaptures() {
  if constexpr (!std::is_empty_v<Lambda>) Keep(CoroutineLambda<Lambda>());
}

template <class... Parameters>
struct CheckedLambda {};
template <class Self, class... Others>
  requires IsLambda<std::remove_cv_t<Self>>
struct CheckedLambda<Self&, Others...> : std::integral_constant<void (*)(), CheckCaptures<std::remove_cv_t<Self>>> {};

template <class Promise, class... Parameters>
struct CheckedCoroutine : CheckedLambda<Parameters...> {
  static_assert(OwnsItsParameters<Parameters...>,
                "a coroutine takes its parameters by value: std::string for a text, Ref or Handle for an object");
  using promise_type = Promise;
};
}  // namespace detail
