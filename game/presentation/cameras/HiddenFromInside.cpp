/*
 * Checks after each frame's updates whether the active camera stands inside an upright cylinder
 * above the object's position, and switches the object's renderers off or on when the answer
 * changes.
 */
#include "game/presentation/cameras/HiddenFromInside.h"

#include "engine/core/ComponentType.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/presentation/cameras/CameraProfileManager.h"

namespace
{

const engine::Registration<HiddenFromInside> HIDDEN_FROM_INSIDE_REGISTRATION("HiddenFromInside");

constexpr float RADIUS = 0.42f;
constexpr float HEIGHT = 2.0f;

} // namespace

void HiddenFromInside::HandleLateUpdate()
{
	SetHidden(IsEyeInside());
}

bool HiddenFromInside::IsEyeInside() const
{
	const engine::Camera* camera = CameraProfileManagerBase::ActiveCamera();
	if (camera == nullptr)
	{
		return false;
	}
	const engine::Vector3 way = camera->Holder().Position() - Holder().Position();
	// Compares squares to spare the root: offsets of 0.3 and 0.2 give 0.13 < 0.1764, which is
	// inside.
	return way.Y > 0.0f && way.Y < HEIGHT && way.X * way.X + way.Z * way.Z < RADIUS * RADIUS;
}

void HiddenFromInside::SetHidden(bool inIsHidden)
{
	if (inIsHidden == m_IsHidden)
	{
		return;
	}
	m_IsHidden = inIsHidden;
	if (inIsHidden)
	{
		for (engine::Renderer* renderer : Holder().GetComponentsInChildren<engine::Renderer>(true))
		{
			// Only renderers switched off here are remembered, so those already disabled stay so
			// afterwards.
			if (renderer->IsEnabled())
			{
				renderer->SetEnabled(false);
				m_Hidden.emplace_back(renderer);
			}
		}
		return;
	}
	for (const engine::Ref<engine::Renderer>& renderer : m_Hidden)
	{
		// A renderer may have been destroyed while hidden.
		if (renderer)
		{
			renderer->SetEnabled(true);
		}
	}
	m_Hidden.clear();
}
