#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <vector>

// Some effects only happen to visible characters. Where nothing is rendered, this treats all characters as visible
// once.
inline void RenderAllCharacters()
{
	engine::Camera* eyes = CameraProfileManagerBase::PlayerCamera();
	if (eyes == nullptr)
	{
		return;
	}
	const engine::DrawScope scope(*eyes);
	// Copies the list, because listeners may disable some of the renderers.
	for (engine::Renderer* renderer : std::vector(engine::Renderer::All()))
	{
		if (dynamic_cast<engine::SkinnedRenderer*>(renderer) != nullptr)
		{
			renderer->OnWillRender();
		}
	}
}
