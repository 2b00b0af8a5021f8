#include "core/bgs/entity_id.h"

#include <array>

namespace bgs {

using proto::field;
constexpr auto fixed = proto::Coding::Fixed;

constexpr std::array entity_id_fields{
    field<&EntityId::high, fixed>(1, "high"),
    field<&EntityId::low, fixed>(2, "low"),
};
constinit proto::Schema const EntityId::schema{"EntityId", entity_id_fields};

} // namespace bgs
