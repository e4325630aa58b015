#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

namespace engine
{
class Animator;
}

namespace NewMenus::MenuSettings
{

// Animated tutorial that explains the controls.
class Tutorial final : public engine::Component
{
public:
	static inline bool m_IsTutorialActive = false;

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Play();

	engine::Ref<engine::Animator> m_HandAnimator; // pointing hand
	engine::Ref<engine::Animator> m_ElementsAnimator;
};

} // namespace NewMenus::MenuSettings
