/*
 * Checks the role once, at creation; a process that is not a server keeps the object.
 */
#include "game/core/scene/GOServerDestroyer.h"

#include "game/core/scene/NetworkingUtilities.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<GOServerDestroyer> GO_SERVER_DESTROYER_REGISTRATION("GOServerDestroyer");
}

void GOServerDestroyer::HandleCreated()
{
	if (NetworkingUtilities::IsServer())
	{
		Holder().Destroy();
	}
}
