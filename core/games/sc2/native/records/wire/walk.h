#pragma once
#include "core/games/sc2/native/protocol.h"

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sc2::layout {

/// One pass over one record: the schema it goes by, and its first failure.
///
/// A failure doesn't unwind the layout. Every later step does nothing, counts come out as zero, and the record is
/// thrown away at the end, so a layout can be written down as if nothing ever went wrong.
class Walk {
public:
    Walk(NativeProtocol const& protocol, TypeId record_type) : protocol_(protocol), record_type_(record_type) {}

    bool ok() const { return !failure_; }
    CoreError take_failure() { return std::move(*failure_); }

    [[gnu::cold]] void refuse(std::string_view reason);

    bool require(bool condition, std::string_view reason)
    {
        if (!condition) [[unlikely]]
            refuse(reason);
        return ok();
    }

    NativeProtocol const& protocol() const { return protocol_; }
    TypeId record_type() const { return record_type_; }
    TypeId type_named(std::string_view name);
    TypeId member_type(TypeId structure, std::string_view name);
    TypeId first_member_type(TypeId structure, std::string_view reason_if_empty);
    TypeId element_type(TypeId array);
    TypeId optional_element_type(TypeId optional);
    TypeId variant_type(TypeId choice, int tag);
    bool is_choice(TypeId);

    /// The names of a struct's members in their declared order, less the given ones.
    std::vector<char const*> members_besides(TypeId structure, std::initializer_list<std::string_view> names);

protected:
    /// The value of a result. A failure is kept, if it is the first, and gives a blank.
    template <typename T>
    T checked(CoreResult<T>&& result)
    {
        if (result) [[likely]]
            return take_value(std::move(result));
        keep(std::move(result).error());
        return T();
    }

private:
    [[gnu::cold]] void keep(CoreError&&);
    NativeTypeDescription const& resolved(TypeId);

    NativeProtocol const& protocol_;
    TypeId record_type_;
    std::optional<CoreError> failure_;
};

} // namespace sc2::layout
