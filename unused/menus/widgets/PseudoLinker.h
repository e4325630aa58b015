#pragma once

#include "engine/core/Component.h"

namespace engine
{
class UiRect;
}

namespace Ui::Common
{

// Keeps another element at its own position.
class PseudoLinker final : public engine::Component
{
public:
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::UiRect> m_TargetTransform;
};

} // namespace Ui::Common
