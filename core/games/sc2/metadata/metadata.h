#pragma once
#include "core/games/sc2/metadata/type.h"

#include <span>
#include <string_view>
#include <utility>
#include <vector>

namespace sc2 {

/// The read-only store of the native types. Returned pointers and views are valid as long as the store exists.
class NativeMetadata {
public:
    enum class NameMatch { Exact, Substring };

    struct Variant {
        Int128 tag = 0;
        TypeId type = 0;
    };

    /// The ids of the types must be unique.
    explicit NativeMetadata(std::vector<NativeTypeDescription>);

    std::span<NativeTypeDescription const> types() const { return types_; }

    CoreResult<NativeTypeDescription const*> type_by_id(TypeId) const;

    /// "unnamed" for an anonymous or unknown type.
    std::string_view type_name(TypeId) const;

    /// Type names are compared without regard to case.
    std::vector<TypeId> type_id_matches(std::string_view name, NameMatch) const;
    CoreResult<TypeId> type_id_named(std::string_view name) const;

    CoreResult<TypeId> resolve_alias(TypeId) const;

    // These functions resolve aliases of the given type, but not of the type that they return.
    CoreResult<NativeTypeDescription const*> resolved_type(TypeId) const;
    CoreResult<NativeMember const*> struct_member_named(TypeId, std::string_view name) const;
    CoreResult<TypeId> struct_field_named(TypeId, std::string_view name) const;
    CoreResult<TypeId> array_element_type(TypeId) const;
    CoreResult<Variant> choice_variant_named(TypeId, std::string_view name) const;

private:
    NativeTypeDescription const* find(TypeId) const;

    std::vector<NativeTypeDescription> types_;
    /// By type id: the type's position in `types_` plus one, or 0 if no type has the id.
    std::vector<std::uint32_t> places_;
    /// The hash of each name with the id of its type, sorted.
    std::vector<std::pair<std::size_t, TypeId>> name_hashes_;
};

} // namespace sc2
