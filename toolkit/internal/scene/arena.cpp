/*
 * Hands out the current scene's frame memory and runs the registered destroy functions before that
 * memory is released.
 */
#include "toolkit/internal/scene/arena.h"

#include "toolkit/internal/scene/scene.h"

namespace toolkit {

void* Arena::allocate(size_t size, size_t alignment, void (*destroy)(void*))
{
    void* object = memory_.allocate(size, alignment);
    if (destroy)
        tenants_.push_back({object, destroy});
    return object;
}

void Arena::clear()
{
    // Newest first, so an object can still use older ones while it is destroyed.
    for (; !tenants_.empty(); tenants_.pop_back())
        tenants_.back().destroy(tenants_.back().object);
    memory_.release();
}

void* frame_allocate(size_t size, size_t alignment, void (*destroy)(void*))
{
    return Scene::current().arena().allocate(size, alignment, destroy);
}

} // namespace toolkit
