#pragma once
#include "core/games/sc2/native/protocol.h"

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sc2::layout {

/// One pass over one record, with the record's schema type and the first failure.
///
/// A failure doesn't end the layout function. All later steps do nothing, counts are zero, and the caller discards the
/// record. So layouts need no error handling.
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

    /// The names of a struct's members in their declared order, without the given ones.
    std::vector<char const*> members_besides(TypeId structure, std::initializer_list<std::string_view> names);

protected:
    /// Returns the value of a result. For a failure, returns a blank value, and keeps the error if it is the first one.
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
