#pragma once
#include "core/games/sc2/metadata/metadata.h"
#include "core/games/sc2/native/records/record.h"
#include "core/games/sc2/native/records/wire/targets.h"

/// Converts members of typed records to values that the schema's codec can write.
namespace realm {

struct SchemaType {
    sc2::NativeMetadata const& metadata;
    sc2::TypeId id;
};

using ValueResult = CoreResult<sc2::BsnValue>;

/// Returns an integer or a four-character code, depending on the type.
ValueResult number_value(SchemaType, Int128);

template <typename Number>
ValueResult to_value(SchemaType type, sc2::layout::Labelled<Number> number)
{
    return number_value(type, number.value);
}

/// The blank value of the type: zeros, shortest lists, first alternatives.
ValueResult to_value(SchemaType, sc2::layout::Unused);

ValueResult to_value(SchemaType, sc2::layout::Labelled<Bytes>);
/// The text after the first space is the surname.
ValueResult to_value(SchemaType, sc2::layout::RealName);
ValueResult to_value(SchemaType, sc2::layout::ItemCount);
ValueResult to_value(SchemaType, std::optional<sc2::PartyMemberStatus>);
ValueResult to_value(SchemaType, std::optional<sc2::ProfileAddress>);
ValueResult to_value(SchemaType, std::vector<sc2::BsnStruct> const& frame_headers);

ValueResult to_value(SchemaType, sc2::ProfileReadResult const&);
ValueResult to_value(SchemaType, sc2::ProfileAddressQueryResponse const&);
ValueResult to_value(SchemaType, sc2::ToonNameResolved const&);
ValueResult to_value(SchemaType, sc2::ClubSearch const&);
ValueResult to_value(SchemaType, sc2::MemberClanTag const&);
ValueResult to_value(SchemaType, sc2::ClubInviteAction const&);

} // namespace realm
