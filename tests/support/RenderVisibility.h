#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <vector>

// Some things happen only to those who are seen. Where nothing is drawn, this sees everybody once.
inline void RenderAllCharacters()
{
	engine::Camera* eyes = CameraProfileManagerBase::PlayerCamera();
	if (eyes == nullptr)
	{
		return;
	}
	const engine::DrawScope scope(*eyes);
	// Listeners may switch some of them off.
	for (engine::Renderer* renderer : std::vector(engine::Renderer::All()))
	{
		if (dynamic_cast<engine::SkinnedRenderer*>(renderer) != nullptr)
		{
			renderer->OnWillRender();
		}
	}
}
