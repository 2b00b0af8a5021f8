#pragma once
#include "core/games/sc2/native/request_layout.h"

#include <string>
#include <utility>

namespace sc2::request {

/// One pass over a request's layout. It follows choices and lists, and leaves the bits to a writer or a reader.
class Walk {
public:
    /// Stops at the first failure. `scope` is what the paths of the parts go on from.
    CoreResult<> walk(Parts const&, std::string const& scope);

protected:
    ~Walk() = default;

    virtual CoreResult<std::uint64_t> number(Number const&, std::string const& scope) = 0;
    virtual CoreResult<> text(Text const&, std::string const& scope) = 0;
    virtual CoreResult<> schema_value(SchemaValue const&, std::string const& scope) = 0;

    CoreResult<std::uint64_t> checked_number(Number const&, std::string const& scope);

private:
    CoreResult<> choose(Choice const&, std::string const& scope);
    CoreResult<> repeat(List const&, std::string const& scope);

    /// By path, for the choices further on.
    std::vector<std::pair<std::string_view, std::uint64_t>> numbers_;
};

} // namespace sc2::request
