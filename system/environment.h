#pragma once

#include <map>
#include <optional>
#include <string>

/// Environment variables: those of the process, read again on each call, or a fixed set.
class Environment {
public:
    using Variables = std::map<std::string, std::string, std::less<>>;

    static Environment of_process() { return Environment(); }
    explicit Environment(Variables fixed) : fixed_(std::move(fixed)) {}

    std::optional<std::string> get(char const* name) const;
    /// An empty value counts as unset.
    std::optional<std::string> non_empty(char const* name) const;
    bool has(char const* name) const { return get(name).has_value(); }

private:
    Environment() = default;

    std::optional<Variables> fixed_;
};
