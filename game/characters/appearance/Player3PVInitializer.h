#pragma once

#include "engine/core/Component.h"

#include <vector>

class OnWillRenderRedirectorWrapper;

// Keeps what the template of a player's third-person body knows of its own parts.
class Player3PVInitializer final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

	std::vector<engine::Ref<OnWillRenderRedirectorWrapper>> m_OnWillRenderRedirectors;
	int m_RegisterCoroutineID = 0;
};
