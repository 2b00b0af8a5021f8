#include "core/games/sc2/native/wire_layout.h"

#include "core/games/sc2/native/custom_layouts.h"
#include "system/find.h"

#include <algorithm>

namespace sc2 {
namespace {

using Order = WireOrder::Kind;

std::string label_of(std::string_view kind_word, NativeTypeDescription const& type, WireOrder const& order)
{
    auto name = type.display_name();
    for (std::string_view const prefix : {"Battlenet::", "Client::"}) {
        if (name.starts_with(prefix))
            name.remove_prefix(prefix.size());
    }
    return fmt::format("{} {}", kind_word, order.short_name ? *order.short_name : name);
}

std::vector<LayoutField> declared_order(NativeTypeDescription const& type)
{
    std::vector<LayoutField> fields;
    for (std::uint64_t position = 0; position < type.members.size(); ++position)
        fields.push_back({position, 0});
    return fields;
}

CoreResult<> check_names_each_member_once(WireLayout const& layout, NativeTypeDescription const& type)
{
    auto const count = type.members.size();
    if (layout.fields.size() != count)
        return fail(CoreError::BsnWire, "struct wire layout {} has {} fields, expected {}", layout.label,
                    layout.fields.size(), count);

    std::vector<bool> seen(count);
    for (auto const& field : layout.fields) {
        if (field.field_index >= count)
            return fail(CoreError::BsnWire, "struct wire layout {} references field {} outside 0..{}", layout.label,
                        field.field_index, count);
        if (seen[field.field_index])
            return fail(CoreError::BsnWire, "struct wire layout {} repeats field {}", layout.label, field.field_index);
        seen[field.field_index] = true;
    }
    return {};
}

CoreResult<WireLayout> struct_layout(WireLayout::Kind kind, std::string_view kind_word,
                                     NativeTypeDescription const& type, WireOrder order)
{
    if (type.kind != NativeTypeKind::Struct)
        return fail(CoreError::BsnWire, "type {} (#{}) is not a struct", type.display_name(), type.id);

    WireLayout layout{kind, label_of(kind_word, type, order), std::move(order.fields)};
    if (order.kind == Order::Identity || type.members_unknown)
        layout.fields = declared_order(type);
    TRY(check_names_each_member_once(layout, type));
    return layout;
}

CoreResult<> check_obfuscated(NativeTypeDescription const& type)
{
    if (!type.obfuscated)
        return fail(CoreError::BsnWire, "type {} (#{}) is not marked Obfuscated", type.display_name(), type.id);
    return {};
}

CoreResult<WireLayout> reflection(WireLayout::Kind kind, NativeTypeDescription const& type)
{
    TRY(check_obfuscated(type));
    return WireLayout{kind};
}

CoreResult<WireLayout> custom_layout(NativeTypeDescription const& type, WireOrder order)
{
    TRY(check_obfuscated(type));
    auto const* codec = custom_codec_for(type.display_name());
    if (!codec)
        return fail(CoreError::BsnWire, "type {} (#{}) has no custom codec", type.display_name(), type.id);

    WireLayout layout{WireLayout::Kind::Custom, label_of("generated", type, order), std::move(order.fields), codec};
    if (codec->follows_layout_fields)
        TRY(check_names_each_member_once(layout, type));
    return layout;
}

CoreResult<WireLayout> layout_for(NativeTypeDescription const& type, WireOrder order)
{
    using Kind = WireLayout::Kind;
    switch (order.kind) {
    case Order::Generated: return struct_layout(Kind::Struct, "generated", type, std::move(order));
    case Order::Captured: return struct_layout(Kind::CapturedStruct, "captured", type, std::move(order));
    case Order::Identity: return struct_layout(Kind::Struct, "identity", type, std::move(order));
    case Order::Empty: return struct_layout(Kind::Struct, "empty", type, std::move(order));
    case Order::VerifiedReflection: return reflection(Kind::VerifiedReflection, type);
    case Order::CapturedReflection: return reflection(Kind::CapturedReflection, type);
    case Order::Custom: break;
    }
    return custom_layout(type, std::move(order));
}

std::set<TypeId> with_all_that_hold_them(NativeMetadata const& metadata, std::span<TypeId const> types)
{
    std::set found(types.begin(), types.end());
    auto const holds_one = [&](NativeTypeDescription const& type) {
        if (type.element_type)
            return found.contains(*type.element_type);
        return type.kind != NativeTypeKind::Enum &&
               std::ranges::any_of(type.members, [&](auto const& member) { return found.contains(member.type); });
    };
    for (std::size_t before = 0; before != found.size();) {
        before = found.size();
        for (auto const& type : metadata.types()) {
            if (holds_one(type))
                found.insert(type.id);
        }
    }
    return found;
}

} // namespace

CoreResult<WireLayouts> WireLayouts::register_all(NativeMetadata const& metadata, std::vector<WireOrder> orders,
                                                  std::span<TypeId const> assumed_types)
{
    WireLayouts registry;
    registry.guessed_ = with_all_that_hold_them(metadata, assumed_types);
    for (auto& order : orders) {
        auto const& type = *TRY(metadata.type_by_id(order.type));
        auto layout = TRY(layout_for(type, std::move(order)));
        if (!registry.layouts_.emplace(type.id, std::move(layout)).second)
            return fail(CoreError::BsnWire, "type {} (#{}) already has a wire-layout registration", type.display_name(),
                        type.id);
    }
    return registry;
}

WireLayout const* WireLayouts::find(TypeId id) const
{
    return find_value(layouts_, id);
}

WireLayoutStatus WireLayouts::status(NativeTypeDescription const& type) const
{
    using Status = WireLayoutStatus::Kind;
    if (guessed_.contains(type.id))
        return {Status::Unverified};
    auto const* layout = find(type.id);
    if (!layout)
        return {type.obfuscated ? Status::Unregistered : Status::NotObfuscated};

    switch (layout->kind) {
    case WireLayout::Kind::CapturedReflection:
    case WireLayout::Kind::CapturedStruct: return {Status::Unverified};
    case WireLayout::Kind::VerifiedReflection: return {Status::VerifiedReflection};
    case WireLayout::Kind::Struct:
    case WireLayout::Kind::Custom: break;
    }
    return {Status::Labelled, layout->label};
}

} // namespace sc2
