#include "engine/runtime/Error.h"

#include <cxxabi.h>

#include <cstdlib>

namespace Engine {

std::string Error::TypeName() const {
    return NameOf(typeid(*this));
}
std::string Error::FullTypeName() const {
    return FullNameOf(typeid(*this));
}

std::exception_ptr Error::ToPointer() const {
    try {
        Throw();
    } catch (...) {
        return std::current_exception();
    }
}

AggregateError::AggregateError(std::vector<std::exception_ptr> errors)
    : ErrorKind(std::to_string(errors.size()) + " errors occurred",
                errors.empty() ? nullptr : errors.front()),
      _errors(std::move(errors)) {}

std::string Describe(const std::exception_ptr& error) {
    if (!error) return "no error";
    try {
        std::rethrow_exception(error);
    } catch (const AggregateError& e) {
        std::string text = e.TypeName() + ": " + e.Message();
        for (const auto& inner : e.Errors()) text += "\n  " + Describe(inner);
        return text;
    } catch (const Error& e) {
        std::string text = e.TypeName() + ": " + e.Message();
        if (e.Inner()) text += "\n  because of " + Describe(e.Inner());
        return text;
    } catch (const std::exception& e) {
        return NameOf(typeid(e)) + ": " + e.what();
    } catch (...) {
        return "an error of an unknown type";
    }
}

std::string FullNameOf(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                std::free);
    return status == 0 ? name.get() : type.name();
}

std::string NameOf(const std::type_info& type) {
    // Remove the namespaces from every name in it, including those of template arguments.
    const std::string full = FullNameOf(type);
    std::string name;
    for (size_t i = 0; i < full.size(); i++) {
        if (full[i] == ':' && i + 1 < full.size() && full[i + 1] == ':') {
            while (!name.empty() && (std::isalnum(static_cast<unsigned char>(name.back())) ||
                                     name.back() == '_' || name.back() == ')')) {
                if (name.back() == ')') {  // "(anonymous namespace)"
                    name.erase(name.rfind('('));
                    break;
                }
                name.pop_back();
            }
            i++;
        } else {
            name += full[i];
        }
    }
    return name;
}

}  // namespace Engine
