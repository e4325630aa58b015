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

// Element that can be dragged on its screen, optionally limited to an area.
class Draggable final : public engine::Component, public engine::DragTarget
{
public:
	void SetLimiterRect(engine::UiRect& inRect);
	// Moves the element back into the area after it was resized.
	void SetScaledPosition();
	// In world coordinates.
	engine::Vector3 LimitMovement(const engine::Vector3& inPoint);

	void HandleDragBegan(const engine::PointerEvent& inEvent) override;
	void HandleDragged(const engine::PointerEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

private:
	bool m_LimitInParentRect = false;
	engine::Ref<engine::UiRect> m_LimiterRect; // takes precedence over the parent
	engine::Ref<engine::UiRect> m_DraggingPlane;
};

} // namespace Ui::Common
