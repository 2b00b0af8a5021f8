/*
 * Puts each game's surface into the slot that `index_of` gives its kind, so lookups by
 * `ProductKind` find the right one.
 */
#include "app/root/surfaces.h"

#include "app/products/sc2/surface.h"
#include "app/products/scr/surface.h"
#include "app/products/wc3/surface.h"

namespace app {

PerProduct<GameSurface> game_surfaces()
{
    PerProduct<GameSurface> surfaces;
    surfaces[index_of(ProductKind::StarCraft2)] = sc2_surface();
    surfaces[index_of(ProductKind::Remastered)] = scr_surface();
    surfaces[index_of(ProductKind::Warcraft3)] = wc3_surface();
    return surfaces;
}

} // namespace app
