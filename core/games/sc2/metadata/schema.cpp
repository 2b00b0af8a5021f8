/*
 * Reads the text form of the native types line by line into a `NativeSchema`. A top-level line
 * defines a type, a constant or the first free id, and a line with a dash adds a part to the type
 * that is open at its level. Meanwhile types are sketches that refer to each other by place. After
 * the last line `read` checks that the sketches are complete and consistent, and `finish` assigns
 * the missing ids and replaces places with ids. The first error ends the reading and is reported
 * with a line number.
 */
#include "core/games/sc2/metadata/schema.h"

#include "core/games/sc2/metadata/schema_line.h"
#include "system/strings.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <unordered_map>
#include <utility>

namespace sc2 {
namespace {

using Kind = NativeTypeKind;

/// Limits the size of the lookup table in `NativeMetadata`, which is as long as the highest id.
constexpr TypeId id_limit = 1'000'000;

/// A position in `sketches_`. Types refer to each other by position, because their ids may follow later.
using Place = std::uint32_t;

/// A type that may still be incomplete, because the file is being read.
struct Sketch {
    // Until `finish`, `element_type` and the types of the members hold places instead of ids.
    NativeTypeDescription type;
    // Empty if the text gives no id. `finish` then chooses one.
    std::optional<TypeId> given_id;
    bool is_defined = false;
    /// The line of the type's definition, or of its first mention if there is no definition yet.
    std::size_t line_number = 0;
    /// The type's first definition, if this one is a repetition. A type may be defined wherever the file uses the type.
    std::optional<Place> repeats;
};

CoreError at_line(std::size_t number, std::string_view problem)
{
    return {CoreError::Metadata, fmt::format("native schema line {}: {}", number, problem)};
}

BsnRange index_range(std::vector<NativeMember> const& members)
{
    // The range 1 to 0 contains no value. `is_dense` accepts it for a struct without members,
    // since 1 equals 0 + 1.
    if (members.empty())
        return {BsnRange::Encoding::BitWidth, 0, 1, 0};
    auto const [lowest, highest] = std::ranges::minmax_element(members, {}, &NativeMember::value);
    // The width is that of the distance between the ends: values from 3 to 8 have the distance 5
    // and need 3 bits, and a single value needs 0.
    auto const width = std::bit_width(static_cast<std::uint64_t>(highest->value - lowest->value));
    return {BsnRange::Encoding::BitWidth, static_cast<std::uint64_t>(width), lowest->value, highest->value};
}

bool is_dense(NativeTypeDescription const& type)
{
    if (!type.range)
        return false;
    if (!has_members(type.kind))
        return type.range->encoding == BsnRange::Encoding::Fixed;
    // The members must run from the minimum to the maximum without a gap and in this order. For
    // the range 0 to 2, the values 0, 1, 2 leave `next` at 3, which fits. 0, 2 fails at the second
    // member, and 0, 1 leaves `next` at 2, one short of the end.
    auto next = type.range->minimum;
    return std::ranges::all_of(type.members, [&](auto const& member) { return member.value == next++; }) &&
           next == type.range->maximum + 1;
}

class SchemaReader {
public:
    // Can be called only on an expiring reader, because `finish` moves the results out of it.
    CoreResult<NativeSchema> read(std::string_view text) &&
    {
        for (auto const line : strings::split(text, '\n')) {
            ++line_number_;
            if (auto const outcome = read_line(line); !outcome)
                return fail(at_line(line_number_, outcome.error().detail()));
        }
        // This has to wait for the last line, because definitions and parts may come after the
        // first use of a type. These errors name the line of the sketch, not the last line read.
        for (auto const& sketch : sketches_)
            TRY(check_complete(sketch));
        return std::move(*this).finish();
    }

private:
    CoreResult<> read_line(std::string_view text)
    {
        SchemaLine line(text);
        if (line.is_at_end())
            return {};

        std::optional<Place> subject;
        if (line.take("- ")) {
            // Each level is indented by two spaces: a dash after four spaces belongs to level 2.
            auto const level = text.find('-') / 2;
            TRY(read_part(line, level));
            // `read_part` has checked that this level exists. The subject is the type that owns
            // the part, not the type named in the part.
            subject = open_types_[level];
        } else {
            subject = TRY(read_top_level(line));
        }

        // `finish` leaves repetitions out of the result, so the mark goes to the first definition.
        if (line.take("[assumed]") && subject)
            schema_.assumed_types.push_back(sketches_[*subject].repeats.value_or(*subject));
        if (!line.is_at_end())
            return line.fail_expecting("the end of the line");
        return {};
    }

    /// Returns the type that the line defines, if any.
    CoreResult<std::optional<Place>> read_top_level(SchemaLine& line)
    {
        // Ends all types of earlier lines, so that the parts below can't be added to them.
        open_types_.clear();
        if (line.take("declared types ")) {
            // Types without an id of their own are numbered from here on.
            next_id_ = TRY(read_below(line, id_limit));
        } else if (line.take("constant ")) {
            std::string const name(line.take_name());
            schema_.constants[name] = TRY(read_below(line, std::numeric_limits<std::uint32_t>::max()));
            if (line.take("[assumed]"))
                schema_.assumed_constants.insert(name);
        } else {
            return TRY(read_type(line));
        }
        return std::nullopt;
    }

    CoreResult<> read_part(SchemaLine& line, std::size_t level)
    {
        if (level >= open_types_.size())
            return fail(CoreError::Metadata, "no type is spelled out above this part");
        // Closes the deeper types, which belong to earlier parts. If this part spells out a type,
        // that type is pushed at `level + 1` and takes the parts indented one step further.
        open_types_.resize(level + 1);
        auto const owner = open_types_.back();
        auto const kind = type_at(owner).kind;

        if (kind == Kind::Struct && line.take("wire:"))
            return read_wire_order(line, owner);
        if (kind == Kind::Struct || kind == Kind::Choice)
            return read_member(line, owner);
        if (kind == Kind::Enum)
            return read_enum_values(line, owner);
        if (!has_element(kind) || type_at(owner).element_type)
            return fail(CoreError::Metadata, "the {} above has no room for this part", kind_name(kind));

        TRY(line.expect(kind == Kind::Array ? "element:" : "content:"));
        auto const element = TRY(read_type(line));
        // `read_type` may add sketches and thereby move all of them in memory, so the owner is
        // looked up again only after it.
        type_at(owner).element_type = element;
        return {};
    }

    CoreResult<> read_wire_order(SchemaLine& line, Place owner)
    {
        auto order = TRY(line.read_wire_order());
        order.type = sketches_[owner].repeats.value_or(owner);
        schema_.wire_orders.push_back(std::move(order));
        return {};
    }

    CoreResult<> read_member(SchemaLine& line, Place owner)
    {
        auto const value = TRY(line.read_number());
        auto const name = line.take_name();
        TRY(line.expect(":"));
        return add_member(owner, value, name, TRY(read_type(line)));
    }

    CoreResult<> read_enum_values(SchemaLine& line, Place owner)
    {
        TRY(line.expect("values:"));
        do {
            // The name needs a statement of its own: it precedes the number in the text, but the
            // order in which a call evaluates its arguments isn't fixed.
            auto const name = line.take_name();
            TRY(add_member(owner, TRY(line.read_number()), name, 0));
        } while (line.take(","));
        return {};
    }

    CoreResult<> add_member(Place owner, Int128 value, std::string_view name, Place member_type)
    {
        auto& type = type_at(owner);
        if (type.members_unknown)
            return fail(CoreError::Metadata, "the struct above is marked \"members unknown\"");
        // Values must be unique within a type, while names aren't checked for repetition.
        if (type.member_valued(value))
            return fail(CoreError::Metadata, "{} is used twice", value);
        if (type.range && (value < type.range->minimum || value > type.range->maximum))
            return fail(CoreError::Metadata, "{} is outside the range of the {} above", value, kind_name(type.kind));
        type.members.push_back({value, member_type, name.empty() ? std::nullopt : std::optional(std::string(name))});
        return {};
    }

    /// Reads "Name", "Name (id 7) (Kind ...)", "(Kind ...)", or an alias such as "Name = Target".
    CoreResult<Place> read_type(SchemaLine& line)
    {
        auto const name = line.take_name();
        auto const place = name.empty() ? add_sketch() : place_named(name);
        if (line.take("(id "))
            TRY(read_id(line, place));

        if (line.take("=") || line.take(": alias of")) {
            // The target may itself be spelled out. It is then the target that becomes an open
            // type, never the alias, so the parts below go to the target.
            auto const target = TRY(read_type(line));
            define(place, {.kind = Kind::Alias, .element_type = target});
        } else if (line.take("(")) {
            // `define` may return another place than `place`: if the type is already defined, the
            // parts below must go to the repetition.
            open_types_.push_back(define(place, TRY(line.read_kind())));
        } else if (name.empty()) {
            // A name alone is a mere mention, whose definition may stand on another line. Without
            // a name there must be a kind.
            return line.fail_expecting("a type");
        }
        // For a repetition this is still the first definition, so all mentions of a name refer to
        // the same place.
        return place;
    }

    CoreResult<> read_id(SchemaLine& line, Place place)
    {
        auto const id = TRY(read_below(line, id_limit));
        // `emplace` keeps an existing entry, so the check below finds both conflicts: an id that
        // belongs to another type, and a type that has another id. Repeating the same id is
        // allowed.
        auto const [holder, is_new] = places_by_id_.emplace(id, place);
        if (holder->second != place || sketches_[place].given_id.value_or(id) != id)
            return fail(CoreError::Metadata, "id {} contradicts an earlier line", id);
        sketches_[place].given_id = id;
        return line.expect(")");
    }

    static CoreResult<std::uint32_t> read_below(SchemaLine& line, std::uint32_t limit)
    {
        auto const number = TRY(line.read_number());
        // The check comes before the cast, which would otherwise cut off the upper bits of a
        // larger number.
        if (number < 0 || number >= limit)
            return fail(CoreError::Metadata, "{} is not between 0 and {}", number, limit);
        return static_cast<std::uint32_t>(number);
    }

    NativeTypeDescription& type_at(Place place) { return sketches_[place].type; }

    Place add_sketch()
    {
        sketches_.push_back({.line_number = line_number_});
        return static_cast<Place>(sketches_.size() - 1);
    }

    Place place_named(std::string_view name)
    {
        auto const [entry, is_new] = places_by_name_.try_emplace(name);
        if (is_new) {
            entry->second = add_sketch();
            type_at(entry->second).name = name;
        }
        return entry->second;
    }

    /// Returns the place to which the type's parts must be added.
    Place define(Place place, NativeTypeDescription type)
    {
        // A repetition gets a sketch of its own, so that `check_complete` can compare it with the
        // first definition once the parts of both are known. After the exchange, `place` is the
        // new sketch.
        if (sketches_[place].is_defined) {
            auto const first_definition = std::exchange(place, add_sketch());
            sketches_[place].repeats = first_definition;
        }
        auto& sketch = sketches_[place];
        // The name has been known since the first mention and must be carried over, because the
        // next line replaces the whole description.
        type.name = std::move(sketch.type.name);
        sketch.type = std::move(type);
        sketch.is_defined = true;
        sketch.line_number = line_number_;
        return place;
    }

    CoreResult<> check_complete(Sketch const& sketch) const
    {
        auto const& type = sketch.type;
        if (!sketch.is_defined)
            return fail(at_line(sketch.line_number, fmt::format("{} is defined nowhere", type.display_name())));
        if (has_element(type.kind) && !type.element_type)
            return fail(at_line(sketch.line_number, fmt::format("the {} has nothing in it", kind_name(type.kind))));
        if (sketch.repeats && !say_the_same(type, sketches_[*sketch.repeats].type))
            return fail(at_line(sketch.line_number,
                                fmt::format("contradicts line {}", sketches_[*sketch.repeats].line_number)));
        return {};
    }

    bool say_the_same(NativeTypeDescription const& a, NativeTypeDescription const& b) const
    {
        // Types without a name get a new place each time they are spelled out, so they are
        // compared by content. If either has a name, only the place counts, which also keeps the
        // recursion from following a type that refers to itself by name.
        auto const same_type = [this](std::optional<Place> x, std::optional<Place> y) {
            return x == y || (x && y && !sketches_[*x].type.name && !sketches_[*y].type.name &&
                              say_the_same(sketches_[*x].type, sketches_[*y].type));
        };
        auto const same_member = [&](NativeMember const& x, NativeMember const& y) {
            return x.value == y.value && x.name == y.name && same_type(x.type, y.type);
        };
        return a.kind == b.kind && a.range == b.range && a.obfuscated == b.obfuscated &&
               a.members_unknown == b.members_unknown && same_type(a.element_type, b.element_type) &&
               std::ranges::equal(a.members, b.members, same_member);
    }

    TypeId unused_id()
    {
        // Ids given in the text are skipped, which is why numbering starts only after the last
        // line. If 5 is next but taken and 6 is free, the type gets 6.
        while (places_by_id_.contains(next_id_))
            ++next_id_;
        return next_id_++;
    }

    NativeSchema finish() &&
    {
        std::vector<TypeId> ids;
        // `ids` is indexed by place, so repetitions need an entry too. Each uses up an id that no
        // type in the result has.
        for (auto const& sketch : sketches_)
            ids.push_back(sketch.given_id ? *sketch.given_id : unused_id());

        schema_.types.reserve(sketches_.size());
        for (Place place = 0; place < sketches_.size(); ++place) {
            if (!sketches_[place].repeats)
                schema_.types.push_back(with_ids(std::move(type_at(place)), place, ids));
        }
        // The wire orders and the assumed types have held places until now.
        for (auto& order : schema_.wire_orders)
            order.type = ids[order.type];
        for (auto& type : schema_.assumed_types)
            type = ids[type];
        return std::move(schema_);
    }

    static NativeTypeDescription with_ids(NativeTypeDescription type, Place place, std::vector<TypeId> const& ids)
    {
        type.id = ids[place];
        if (type.element_type)
            type.element_type = ids[*type.element_type];
        // An enum's members hold 0 instead of a place, and `ids[0]` would give them the id of an
        // unrelated type.
        for (auto& member : type.members)
            member.type = type.kind == Kind::Enum ? 0 : ids[member.type];
        if (type.kind == Kind::Struct)
            type.range = index_range(type.members);
        // Must come after the range of a struct has been set, because `is_dense` compares the
        // members with it.
        type.dense = is_dense(type);
        return type;
    }

    NativeSchema schema_;
    // Indexed by place. Entries are never removed or reordered while reading, so places stay
    // valid, but references don't survive the growth of the vector.
    std::vector<Sketch> sketches_;
    // The keys don't own their characters, so the text must exist until the reading is done.
    std::unordered_map<std::string_view, Place> places_by_name_;
    // Holds only the ids given in the text, not those that `unused_id` hands out.
    std::unordered_map<TypeId, Place> places_by_id_;
    /// For each level of indentation, the type to which parts at that level belong.
    std::vector<Place> open_types_;
    std::size_t line_number_ = 0;
    TypeId next_id_ = 0;
};

} // namespace

CoreResult<NativeSchema> parse_schema(std::string_view text)
{
    return SchemaReader().read(text);
}

std::string_view builtin_schema_text()
{
    // Static, so the returned view stays valid after the call.
    static constexpr char text[] =
#include "core/native-schema.inc"
        ;
    // The size of the array includes the terminating NUL, which is not part of the text.
    return {text, sizeof text - 1};
}

} // namespace sc2
