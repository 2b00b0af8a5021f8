#pragma once
#include "core/games/sc2/bsn/draft.h"
#include "core/games/sc2/metadata/metadata.h"
#include "core/games/sc2/native/known_member.h"
#include "core/games/sc2/native/routing.h"
#include "core/games/sc2/native/wire_layout.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>

namespace sc2 {

/// The ids of the types that requests, the sign-in and the decoders use.
struct RequestTypes {
    TypeId resume_request;
    TypeId logon_request;
    TypeId single_sign_on_request;
    TypeId proof_response;
    TypeId enable_encryption;
    TypeId configuration;
    TypeId proof_request;
    TypeId resume_response;
    TypeId ping;
    TypeId message_frame;
    TypeId logon_response;
    TypeId channel_list_request;
    TypeId enum_conference_member_counts;
    TypeId enum_conference_descriptions;
    TypeId status_change_request;
    TypeId toons_of_friends_request;
    TypeId address_query_request;
    TypeId resolve_toon_name_request;
    TypeId statistics_subscribe;
    TypeId temporary_presence_request;
    TypeId toon_full_name;
    TypeId record_address;
    TypeId profile_data_response;
    TypeId token;
    TypeId search_clubs_request;
    TypeId club_info_request;
};

/// The constants in the schema file.
struct SchemaConstants {
    /// The start values of the check bits in the two requests that have such bits.
    std::uint32_t toon_select_check = 0;
    std::uint32_t cache_stream_check = 0;
    /// The path to the portrait in a profile, which consists of this single step.
    std::uint8_t profile_read_path = 0;
};

/// The loaded native protocol: types, wire layouts and routes. It is immutable, so any thread may use it.
class NativeProtocol {
public:
    /// The protocol of the built-in schema, loaded on first use and never destroyed.
    static CoreResult<NativeProtocol const*> load_builtin();

    /// Like `load_builtin`, but aborts the program if the built-in schema is invalid.
    static NativeProtocol const& builtin();

    static CoreResult<NativeProtocol> load(std::string_view schema_text);

    NativeMetadata const& metadata() const { return metadata_; }
    WireLayouts const& wire_layouts() const { return wire_layouts_; }
    RequestTypes const& types() const { return types_; }
    ChatLineMembers const& chat_line() const { return chat_line_; }
    SchemaConstants const& constants() const { return constants_; }
    /// Whether the schema marks this constant as assumed.
    bool is_assumed(std::string_view constant) const { return assumed_constants_.contains(constant); }
    ByteView profile_read_path() const { return {&constants_.profile_read_path, 1}; }

    CoreResult<WireLayoutStatus> wire_layout_status(TypeId) const;

    /// The type of the record that the server sends on a route.
    CoreResult<TypeId> record_type_for_route(Route route) const
    {
        if (auto const* type = routes_.find(route))
            return *type;
        return fail(CoreError::unmapped_native_route(route.service, route.command));
    }

    /// The type of the record that a client sends on a route. Only for requests that are decoded by the schema.
    CoreResult<TypeId> request_type_for_route(Route) const;

    CoreResult<BsnValue> build_struct(TypeId, bsn::DraftMembers) const;

    /// A whole record: header, value and zero bits up to the byte boundary.
    CoreResult<Bytes> encode_request(Route, TypeId, BsnValue const&) const;
    CoreResult<Bytes> encode_struct(Route, TypeId, bsn::DraftMembers = {}) const;

private:
    explicit NativeProtocol(NativeMetadata metadata) : metadata_(std::move(metadata)) {}

    NativeMetadata metadata_;
    WireLayouts wire_layouts_;
    RouteTable<TypeId> routes_;
    RequestTypes types_{};
    ChatLineMembers chat_line_;
    SchemaConstants constants_;
    std::set<std::string, std::less<>> assumed_constants_;
};

} // namespace sc2
