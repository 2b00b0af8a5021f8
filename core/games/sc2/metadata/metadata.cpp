/*
 * Answers lookups of native types by id and by name. The constructor builds two indexes, a table
 * from id to position and a sorted list of name hashes, which the other methods only read. Lookups
 * of members, elements and variants go through `resolved_type` first, so they judge the kind of
 * the alias's target and not of the alias.
 */
#include "core/games/sc2/metadata/metadata.h"

#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>

namespace sc2 {
namespace {

/// FNV-1a of the name in lower case.
std::size_t name_hash(std::string_view name)
{
    std::size_t hash = 0xcbf29ce484222325;
    // Letters are lowered before hashing, so names that differ only in ASCII case get the same
    // hash. The cast keeps bytes from 0x80 up from being sign-extended into the upper bits of the
    // hash.
    for (auto const letter : name)
        hash = (hash ^ static_cast<unsigned char>(strings::ascii_lower(letter))) * 0x100000001b3;
    return hash;
}

} // namespace

NativeMetadata::NativeMetadata(std::vector<NativeTypeDescription> types) : types_(std::move(types))
{
    for (std::uint32_t position = 0; auto const& type : types_) {
        // The table is as long as the highest id requires, however few types there are.
        if (type.id >= places_.size())
            places_.resize(std::size_t{type.id} + 1);
        // Positions count from 1, because `resize` fills gaps with 0. For types with the ids 5 and
        // 2, in this order, `places_[5]` is 1 and `places_[2]` is 2.
        places_[type.id] = ++position;
        if (type.name)
            name_hashes_.emplace_back(name_hash(*type.name), type.id);
    }
    // `equal_range` needs this order. Entries with equal hashes are sorted by id, so exact matches
    // come out in ascending order too.
    std::ranges::sort(name_hashes_);
}

NativeTypeDescription const* NativeMetadata::find(TypeId id) const
{
    return id < places_.size() && places_[id] != 0 ? &types_[places_[id] - 1] : nullptr;
}

CoreResult<NativeTypeDescription const*> NativeMetadata::type_by_id(TypeId id) const
{
    if (auto const* type = find(id))
        return type;
    return fail(CoreError::Metadata, "BSN type id {} is not part of the generated protocol schema", id);
}

std::string_view NativeMetadata::type_name(TypeId id) const
{
    auto const* type = find(id);
    return type ? type->display_name() : "unnamed";
}

std::vector<TypeId> NativeMetadata::type_id_matches(std::string_view name, NameMatch match) const
{
    std::vector<TypeId> ids;
    if (match == NameMatch::Exact) {
        auto const hash_of = &std::pair<std::size_t, TypeId>::first;
        // Different names can share a hash, so the names themselves are compared as well.
        auto const [first, last] = std::ranges::equal_range(name_hashes_, name_hash(name), {}, hash_of);
        for (auto const& [hash, id] : std::span(first, last)) {
            if (strings::equal_ignoring_ascii_case(type_name(id), name))
                ids.push_back(id);
        }
        return ids;
    }

    // This search goes through all types and lowers letters by Unicode rules, while exact matching
    // ignores only ASCII case. An empty piece matches each type that has a name.
    auto const piece = unicode::to_lower(name);
    for (auto const& type : types_) {
        if (type.name && unicode::to_lower(*type.name).find(piece) != std::string::npos)
            ids.push_back(type.id);
    }
    // `types_` keeps the order given to the constructor, which needn't be that of the ids.
    std::ranges::sort(ids);
    return ids;
}

CoreResult<TypeId> NativeMetadata::type_id_named(std::string_view name) const
{
    auto const ids = type_id_matches(name, NameMatch::Exact);
    // Names may occur more than once, and an ambiguous name is refused just like an unknown one.
    if (ids.size() != 1)
        return fail(CoreError::Metadata, "expected one native type named {}, found {}", strings::quoted(name),
                    ids.size());
    return ids.front();
}

CoreResult<NativeTypeDescription const*> NativeMetadata::resolved_type(TypeId id) const
{
    // A chain without a cycle visits each type at most once, so it ends within as many steps as
    // there are types. Two aliases of each other fail after three steps.
    for (std::size_t steps = 0; steps <= types_.size(); ++steps) {
        auto const* type = TRY(type_by_id(id));
        if (type->kind != NativeTypeKind::Alias)
            return type;
        if (!type->element_type)
            return fail(CoreError::Native, "native alias has no element type");
        id = *type->element_type;
    }
    return fail(CoreError::Native, "native metadata contains an alias cycle");
}

CoreResult<TypeId> NativeMetadata::resolve_alias(TypeId id) const
{
    return TRY(resolved_type(id))->id;
}

CoreResult<NativeMember const*> NativeMetadata::struct_member_named(TypeId id, std::string_view name) const
{
    auto const& type = *TRY(resolved_type(id));
    auto const* member = type.member_named(name);
    // An enum's values are members too, but they have no type to return. A choice is accepted
    // here.
    if (!member || type.kind == NativeTypeKind::Enum)
        return fail(CoreError::Native, "BSN struct {} has no field named {}", type.id, name);
    return member;
}

CoreResult<TypeId> NativeMetadata::struct_field_named(TypeId id, std::string_view name) const
{
    return TRY(struct_member_named(id, name))->type;
}

CoreResult<TypeId> NativeMetadata::array_element_type(TypeId id) const
{
    auto const& type = *TRY(resolved_type(id));
    if (type.kind != NativeTypeKind::Array)
        return fail(CoreError::Native, "BSN type {} is not an array", type.id);
    if (!type.element_type)
        return fail(CoreError::Native, "BSN array {} has no element type", type.id);
    return *type.element_type;
}

CoreResult<NativeMetadata::Variant> NativeMetadata::choice_variant_named(TypeId id, std::string_view name) const
{
    auto const& type = *TRY(resolved_type(id));
    if (type.kind != NativeTypeKind::Choice)
        return fail(CoreError::Native, "BSN type {} is not a choice", type.id);
    auto const* member = type.member_named(name);
    if (!member)
        return fail(CoreError::Native, "BSN choice {} has no variant named {}", type.id, name);
    return Variant{member->value, member->type};
}

} // namespace sc2
