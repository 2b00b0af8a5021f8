#pragma once
#include "core/games/sc2/metadata/metadata.h"
#include "core/games/sc2/metadata/schema.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace sc2 {

struct CustomCodec;

/// The wire layout of a struct whose members aren't sent in declared order.
struct WireLayout {
    /// Captured layouts were taken from recorded traffic and are not yet verified.
    enum class Kind { CapturedReflection, VerifiedReflection, CapturedStruct, Struct, Custom };

    Kind kind = Kind::Struct;
    /// For example "generated Toon::Handle". Empty for reflections.
    std::string label;
    /// Every member once, in wire order.
    std::vector<LayoutField> fields;
    CustomCodec const* codec = nullptr;

    /// Whether the members are sent in declared order, in this type and in all types inside it.
    bool is_reflection() const { return kind == Kind::CapturedReflection || kind == Kind::VerifiedReflection; }
};

/// Whether a type's wire order is verified. It never is if the schema marks the type or a part of it as assumed.
struct WireLayoutStatus {
    enum class Kind { NotObfuscated, Unverified, VerifiedReflection, Labelled, Unregistered };

    Kind kind = Kind::NotObfuscated;
    std::string label;

    bool operator==(WireLayoutStatus const&) const = default;
};

/// The wire layouts of a schema, each checked against its type.
class WireLayouts {
public:
    static CoreResult<WireLayouts> register_all(NativeMetadata const&, std::vector<WireOrder>,
                                                std::span<TypeId const> assumed_types);

    WireLayout const* find(TypeId) const;
    WireLayoutStatus status(NativeTypeDescription const&) const;

private:
    std::map<TypeId, WireLayout> layouts_;
    /// The types that the schema marks as assumed, and all types that contain one.
    std::set<TypeId> guessed_;
};

} // namespace sc2
