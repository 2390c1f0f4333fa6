#pragma once

#include <exception>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

namespace Engine {

/// Base class of our own errors. The message says what was wrong with what. Errors are values: they can be
/// copied, stored and thrown again without losing their type.
class Error : public std::exception {
  public:
    explicit Error(std::string message = {}, std::exception_ptr inner = nullptr)
        : _message(std::move(message)), _inner(std::move(inner)) {}

    const std::string& Message() const { return _message; }
    const char* what() const noexcept override { return _message.c_str(); }

    /// Returns the error that caused this one, or null.
    const std::exception_ptr& Inner() const { return _inner; }

    /// Return the class's name as written in the code, without and with namespaces.
    std::string TypeName() const;
    std::string FullTypeName() const;

    /// Throws this error as its actual type, even if only one of its base classes is known here.
    [[noreturn]] virtual void Throw() const { throw *this; }

    /// Returns this error as a pointer that can be stored and thrown later.
    std::exception_ptr ToPointer() const;

  private:
    std::string _message;
    std::exception_ptr _inner;
};

/// Error classes derive from this, so that Throw keeps their type:
/// `class BadKey : public ErrorKind<BadKey, ArgumentError>`.
template <class Self, class Base = Error>
class ErrorKind : public Base {
  public:
    using Base::Base;
    [[noreturn]] void Throw() const override { throw static_cast<const Self&>(*this); }
};

class ArgumentError : public ErrorKind<ArgumentError> {
    using ErrorKind::ErrorKind;
};
class ArgumentNullError : public ErrorKind<ArgumentNullError, ArgumentError> {
    using ErrorKind::ErrorKind;
};
class OutOfRangeError : public ErrorKind<OutOfRangeError, ArgumentError> {
    using ErrorKind::ErrorKind;
};
class DuplicateKeyError : public ErrorKind<DuplicateKeyError, ArgumentError> {
    using ErrorKind::ErrorKind;
};
class InvalidOperationError : public ErrorKind<InvalidOperationError> {
    using ErrorKind::ErrorKind;
};
class MissingComponentError : public ErrorKind<MissingComponentError, InvalidOperationError> {
    using ErrorKind::ErrorKind;
};
class IndexOutOfRangeError : public ErrorKind<IndexOutOfRangeError> {
    using ErrorKind::ErrorKind;
};
class KeyNotFoundError : public ErrorKind<KeyNotFoundError> {
    using ErrorKind::ErrorKind;
};
class InvalidCastError : public ErrorKind<InvalidCastError> {
    using ErrorKind::ErrorKind;
};
class NullReferenceError : public ErrorKind<NullReferenceError> {
    using ErrorKind::ErrorKind;
};
class NotImplementedError : public ErrorKind<NotImplementedError> {
    using ErrorKind::ErrorKind;
};
class NotSupportedError : public ErrorKind<NotSupportedError> {
    using ErrorKind::ErrorKind;
};
class OverflowError : public ErrorKind<OverflowError> {
    using ErrorKind::ErrorKind;
};
class OperationCancelledError : public ErrorKind<OperationCancelledError> {
    using ErrorKind::ErrorKind;
};
class ResourceNotFoundError : public ErrorKind<ResourceNotFoundError> {
    using ErrorKind::ErrorKind;
};

/// Several errors at once, in the order in which the failed operations were listed.
class AggregateError : public ErrorKind<AggregateError> {
  public:
    explicit AggregateError(std::vector<std::exception_ptr> errors);
    const std::vector<std::exception_ptr>& Errors() const { return _errors; }

  private:
    std::vector<std::exception_ptr> _errors;
};

/// Returns "Type: message", followed by the inner errors, for logs. Works for every exception.
std::string Describe(const std::exception_ptr& error);

/// Returns a C++ type's name as written in the code, with namespaces: "Engine::Error".
std::string FullNameOf(const std::type_info& type);
/// Returns the name without namespaces: "Error", "LazySingleton<Trash>".
std::string NameOf(const std::type_info& type);

}  // namespace Engine
