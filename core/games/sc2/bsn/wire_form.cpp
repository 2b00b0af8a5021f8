#include "core/games/sc2/bsn/wire_form.h"

#include "core/games/sc2/native/wire_layout.h"

namespace sc2::bsn {
namespace {

constexpr int most_bytes_per_character = 4;
constexpr int extra_bits_for_byte_count = 2;

} // namespace

CoreResult<> check_nesting(unsigned nesting)
{
    if (nesting > nesting_limit)
        return fail(CoreError::Metadata, "BSN types nest deeper than {} levels", nesting_limit);
    return {};
}

CoreResult<> check_members_known(NativeTypeDescription const& type)
{
    if (type.members_unknown)
        return fail(CoreError::BsnWire, "the members of type {} (#{}) are unknown to the schema", type.display_name(),
                    type.id);
    return {};
}

CoreResult<Reflection> reflected_scope(NativeTypeDescription const& type, WireLayout const* layout,
                                       Reflection reflection)
{
    if (!type.obfuscated || reflection == Reflection::Allowed)
        return reflection;
    if (layout && layout->is_reflection())
        return Reflection::Allowed;
    return fail(CoreError::BsnWire,
                "type {} (#{}) is marked Obfuscated; reflection order is not a wire layout, and no custom codec or "
                "verified-reflection registration is installed",
                type.display_name(), type.id);
}

CoreResult<BsnRange> numeric_range_of(NativeTypeDescription const& type)
{
    if (!type.range)
        return fail(CoreError::BsnWire, "{} schema has no numeric range", kind_name(type.kind));
    auto range = *type.range;
    if (type.kind == NativeTypeKind::String) {
        range.width += extra_bits_for_byte_count;
        range.maximum *= most_bytes_per_character;
    }
    return range;
}

CoreResult<TypeId> element_type_of(NativeTypeDescription const& type)
{
    if (!type.element_type)
        return fail(CoreError::BsnWire, "{} schema has no element type", kind_name(type.kind));
    return *type.element_type;
}

} // namespace sc2::bsn
