#pragma once
#include "core/games/sc2/native/request_layout.h"

#include <string>
#include <utility>

namespace sc2::request {

/// One pass over the layout of a request. This class follows choices and lists; a subclass reads or writes the bits.
class Walk {
public:
    /// Stops at the first failure. `scope` is the prefix for the paths of the parts.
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

    /// The numbers so far, by path. Later choices look them up here.
    std::vector<std::pair<std::string_view, std::uint64_t>> numbers_;
};

} // namespace sc2::request
