/*
 * Walks the parts of a request in order and leaves the bits to the subclass. `walk` calls itself
 * through `choose` and `repeat` for nested parts, and all levels share `numbers_`, so that a
 * choice can find a number met earlier.
 */
#include "core/games/sc2/native/request_walk.h"

#include "system/overloaded.h"

#include <algorithm>

namespace sc2::request {
namespace {

tl::unexpected<CoreError> refuse(std::string_view refusal, std::uint64_t value)
{
    return fail(CoreError::Native, fmt::format(fmt::runtime(refusal), value));
}

} // namespace

CoreResult<> Walk::walk(Parts const& parts, std::string const& scope)
{
    Overloaded const step{
        [&](Number const& part) -> CoreResult<> {
            auto const value = TRY(checked_number(part, scope));
            numbers_.emplace_back(part.path, value);
            return {};
        },
        [&](Text const& part) { return text(part, scope); },
        [&](Choice const& part) { return choose(part, scope); },
        [&](List const& part) { return repeat(part, scope); },
        [&](SchemaValue const& part) { return schema_value(part, scope); },
    };
    for (auto const& part : parts)
        TRY(std::visit(step, part));
    return {};
}

// The subclass has already read or written the number when it is checked. The bounds apply to the
// number as sent; only the error text raises a `PlusOne` number by one.
CoreResult<std::uint64_t> Walk::checked_number(Number const& part, std::string const& scope)
{
    auto const value = TRY(number(part, scope));
    if (value < part.bounds.least || value > part.bounds.most)
        return refuse(part.bounds.refusal, part.shown == Number::Shown::PlusOne ? value + 1 : value);
    return value;
}

// Numbers are stored without their scope and the first match wins, so a selector's path must be
// unique in its layout.
CoreResult<> Walk::choose(Choice const& choice, std::string const& scope)
{
    auto const selector = std::ranges::find(numbers_, choice.selector_path, &decltype(numbers_)::value_type::first);
    if (selector == numbers_.end())
        panic("a request's layout chooses by a number that it lacks");
    for (auto const& [values, parts] : choice.cases) {
        if (std::ranges::count(values, selector->second) != 0)
            return walk(parts, scope);
    }
    return refuse(choice.refusal, selector->second);
}

// The count isn't added to `numbers_`, so a choice can't select by it. A count of 0 succeeds
// without elements.
CoreResult<> Walk::repeat(List const& list, std::string const& scope)
{
    auto const path = scope + std::string(list.path);
    auto const count = TRY(checked_number(list.count, path));
    for (std::uint64_t index = 0; index < count; ++index)
        TRY(walk(list.element, fmt::format("{}[{}]", path, index)));
    return {};
}

} // namespace sc2::request
