#include "core/games/sc2/native/records/wire/walk.h"

#include <algorithm>

namespace sc2::layout {

void Walk::refuse(std::string_view reason)
{
    keep({CoreError::Native, std::string(reason)});
}

void Walk::keep(CoreError&& failure)
{
    // Later errors can be mere results of the blank values returned after the first, so they
    // mustn't replace it.
    if (ok())
        failure_ = std::move(failure);
}

NativeTypeDescription const& Walk::resolved(TypeId type)
{
    // Static, because the returned reference must outlive the call.
    static NativeTypeDescription const blank;
    auto const* description = checked(protocol_.metadata().resolved_type(type));
    return description ? *description : blank;
}

TypeId Walk::type_named(std::string_view name)
{
    return checked(protocol_.metadata().type_id_named(name));
}

TypeId Walk::member_type(TypeId structure, std::string_view name)
{
    return checked(protocol_.metadata().struct_field_named(structure, name));
}

TypeId Walk::first_member_type(TypeId structure, std::string_view reason_if_empty)
{
    auto const& members = resolved(structure).members;
    // `require` returns `ok()`, so an earlier failure also gives 0 here, even if there are
    // members.
    return require(!members.empty(), reason_if_empty) ? members.front().type : 0;
}

TypeId Walk::element_type(TypeId array)
{
    return checked(protocol_.metadata().array_element_type(array));
}

TypeId Walk::optional_element_type(TypeId optional)
{
    auto const& type = resolved(optional);
    require(type.kind == NativeTypeKind::Optional, "expected an optional native field");
    require(type.element_type.has_value(), "optional native field has no element type");
    // Neither check above returns early, so this must also work without an element type.
    return type.element_type.value_or(0);
}

TypeId Walk::variant_type(TypeId choice, int tag)
{
    if (auto const* variant = resolved(choice).member_valued(tag))
        return variant->type;
    refuse(fmt::format("choice has no variant {}", tag));
    return 0;
}

bool Walk::is_choice(TypeId type)
{
    return resolved(type).kind == NativeTypeKind::Choice;
}

std::vector<char const*> Walk::members_besides(TypeId structure, std::initializer_list<std::string_view> names)
{
    std::vector<char const*> others;
    for (auto const& member : resolved(structure).members) {
        // Members without a name are left out. The pointers refer to the schema's own strings and
        // are valid only as long as those are.
        if (member.name && std::ranges::find(names, *member.name) == names.end())
            others.push_back(member.name->c_str());
    }
    return others;
}

} // namespace sc2::layout
