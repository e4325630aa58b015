/*
 * Destroys its own object on creation when running as a server; elsewhere the object stays.
 */
#include "game/core/GOServerDestroyer.h"

#include "game/server/NetworkingUtilities.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<GOServerDestroyer> REGISTRATION("GOServerDestroyer");
}

void GOServerDestroyer::HandleCreated()
{
	if (NetworkingUtilities::IsServer())
	{
		Holder().Destroy();
	}
}
