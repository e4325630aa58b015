#pragma once

#include "engine/core/Component.h"

#include <vector>

class OnWillRenderRedirectorWrapper;

// References to parts of a player's third-person model, set in its template.
class Player3PVInitializer final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

	std::vector<engine::Ref<OnWillRenderRedirectorWrapper>> m_OnWillRenderRedirectors;
	int m_RegisterCoroutineID = 0;
};
