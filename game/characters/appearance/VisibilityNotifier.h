#pragma once

#include "engine/core/Component.h"

#include <vector>

class OnWillRenderRedirectorWrapper;

// What tells when somebody sees a computer-controlled character.
class VisibilityNotifier : public engine::Component
{
public:
	std::vector<engine::Ref<OnWillRenderRedirectorWrapper>> m_OnWillRenderRedirectors;
};
