#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "engine/ui/Pointer.h"

namespace engine
{
class UiRect;
}

namespace Ui::Common
{

// An element that is pushed about on its screen, within an area if it has one.
class Draggable final : public engine::Component, public engine::DragTarget
{
public:
	void SetLimiterRect(engine::UiRect& inRect);
	// Back into the area, after the element was resized.
	void SetScaledPosition();
	// In the world.
	engine::Vector3 LimitMovement(const engine::Vector3& inPoint);

	void HandleDragBegan(const engine::PointerEvent& inEvent) override;
	void HandleDragged(const engine::PointerEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

private:
	bool m_LimitInParentRect = false;
	engine::Ref<engine::UiRect> m_LimiterRect; // goes before the parent
	engine::Ref<engine::UiRect> m_DraggingPlane;
};

} // namespace Ui::Common
