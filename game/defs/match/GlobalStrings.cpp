/*
 * Forwards to Extensions::GetPath, which keeps that header out of GlobalStrings.h.
 */
#include "game/defs/match/GlobalStrings.h"

#include "game/core/scene/Extensions.h"

std::string GlobalStrings::GetSceneObjectPath(const engine::SceneObject& inObject)
{
	return Extensions::GetPath(inObject);
}
