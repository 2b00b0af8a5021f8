#pragma once
#include "core/games/sc2/metadata/metadata.h"
#include "core/games/sc2/metadata/schema.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace sc2 {

struct CustomCodec;

/// How a struct that doesn't travel in the order of its members is laid out.
struct WireLayout {
    /// What is captured was taken from recorded traffic and is not yet verified.
    enum class Kind { CapturedReflection, VerifiedReflection, CapturedStruct, Struct, Custom };

    Kind kind = Kind::Struct;
    /// "generated Toon::Handle". Reflections have none.
    std::string label;
    /// Every member once, in wire order.
    std::vector<LayoutField> fields;
    CustomCodec const* codec = nullptr;

    /// The members' own order holds, for this type and all inside it.
    bool is_reflection() const { return kind == Kind::CapturedReflection || kind == Kind::VerifiedReflection; }
};

/// How far a type's wire order can be trusted. What rests on a guess of ours is unverified, whatever its layout.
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
    /// The types that we guessed, and all that hold one.
    std::set<TypeId> guessed_;
};

} // namespace sc2
