#include "core/games/sc2/bsn/draft.h"

#include "core/games/sc2/metadata/metadata.h"

namespace sc2::bsn {
namespace {

Draft composite(Draft::Form form, DraftMembers parts)
{
    Draft draft;
    draft.form = form;
    draft.parts = std::move(parts);
    return draft;
}

CoreResult<BsnValue> build_members(NativeMetadata const& metadata, NativeTypeDescription const& type,
                                   DraftMembers parts)
{
    if (type.kind != NativeTypeKind::Struct)
        return fail(CoreError::Native, "BSN type {} is not a struct", type.id);
    BsnStruct structure{type.id};
    for (auto& [name, draft] : parts) {
        auto const* member = TRY(metadata.struct_member_named(type.id, name));
        auto value = TRY(build(metadata, member->type, std::move(draft)));
        structure.fields.push_back({member->value, member->name, std::move(value)});
    }
    return BsnValue{std::move(structure)};
}

CoreResult<BsnValue> build_elements(NativeMetadata const& metadata, TypeId type_id, DraftMembers parts)
{
    auto const element_type = TRY(metadata.array_element_type(type_id));
    BsnArray array;
    for (auto& part : parts)
        array.push_back(TRY(build(metadata, element_type, std::move(part.draft))));
    return BsnValue{std::move(array)};
}

CoreResult<BsnValue> build_alternative(NativeMetadata const& metadata, TypeId type_id, DraftMember chosen)
{
    auto const variant = TRY(metadata.choice_variant_named(type_id, chosen.name));
    return make_choice(variant.tag, TRY(build(metadata, variant.type, std::move(chosen.draft))));
}

} // namespace

// A constructor defined in the class would use a vector of `DraftMember` before that type is complete.
Draft::Draft(BsnValue value) : value(std::move(value)) {}
Draft::Draft(BsnFourCc code) : value{code} {}
Draft::Draft(Bytes bytes) : value{std::move(bytes)} {}
Draft::Draft(std::string text) : value{std::move(text)} {}

Draft members(DraftMembers parts)
{
    return composite(Draft::Form::Members, std::move(parts));
}

Draft elements(std::vector<Draft> drafts)
{
    DraftMembers parts;
    for (auto& draft : drafts)
        parts.push_back({{}, std::move(draft)});
    return composite(Draft::Form::Elements, std::move(parts));
}

Draft alternative(std::string_view name, Draft draft)
{
    DraftMembers parts;
    parts.push_back({name, std::move(draft)});
    return composite(Draft::Form::Alternative, std::move(parts));
}

CoreResult<BsnValue> build(NativeMetadata const& metadata, TypeId type_id, Draft draft)
{
    auto const& type = *TRY(metadata.resolved_type(type_id));
    if (type.kind == NativeTypeKind::Optional && type.element_type && !draft.value.get_if<BsnOptional>())
        return make_optional(TRY(build(metadata, *type.element_type, std::move(draft))));

    switch (draft.form) {
    case Draft::Form::Members: return build_members(metadata, type, std::move(draft.parts));
    case Draft::Form::Elements: return build_elements(metadata, type.id, std::move(draft.parts));
    case Draft::Form::Alternative: return build_alternative(metadata, type.id, std::move(draft.parts.front()));
    case Draft::Form::Value: break;
    }
    return std::move(draft.value);
}

} // namespace sc2::bsn
