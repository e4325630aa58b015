/*
 * Builds a separate object with its own line renderer for each call and schedules its removal, so
 * callers keep no handle and earlier lines stay visible beside new ones.
 */
#include "game/core/scene/DebugLine.h"

#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"

void DrawDebugLine(const engine::Vector3& inFrom, const engine::Vector3& inTo, const engine::Color& inColor)
{
	constexpr float WIDTH = 0.02f;
	constexpr float SECONDS = 50.0f;
	engine::SceneObject& object = engine::SceneObject::Create("Line");
	auto& line = object.AddComponent<engine::LineRenderer>();
	line.SetSharedMaterials({engine::Resources::Load<engine::Material>("Materials/Plain")});
	line.SetPositions({inFrom, inTo});
	line.SetColor(inColor, inColor);
	line.SetWidth(WIDTH, WIDTH);
	// Without this, each call would leave one more object behind.
	object.DestroyAfter(SECONDS);
}
