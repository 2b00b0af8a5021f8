#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace sc2 {

/// The service's texts for its error codes, shared by the process. A sign-in fills the catalog; any thread may read it.
class ErrorCatalog {
public:
    using Texts = std::map<std::uint16_t, std::string>;

    /// A concurrent lookup sees either all the old texts or all the new ones.
    static void replace(Texts);
    static std::optional<std::string> lookup(std::uint16_t code);
};

/// The symbolic name of a code, such as "ERROR_CHANNEL_FULL".
std::optional<std::string_view> battlenet_error_name(std::uint16_t code);

/// The catalog's text for a code, else its name.
std::optional<std::string> battlenet_error_label(std::uint16_t code);

/// The label, if there is one, and the number: "ERROR_CHANNEL_FULL (Battle.net error 10000)".
std::string battlenet_error_text(std::uint16_t code);

} // namespace sc2
