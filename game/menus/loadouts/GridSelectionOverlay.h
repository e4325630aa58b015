#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

namespace engine
{
class GridLayout;
class ScrollView;
class UiRect;
} // namespace engine

namespace NewMenus::Utils
{

// Frame-rate independent exponential smoothing. inDeltaTime is capped at 1 s.
float SpringLerp(float inFrom, float inTo, float inStrength, float inDeltaTime);

} // namespace NewMenus::Utils

// Overlay on the selected cell of a grid, with buttons for the item. Scrolls the grid until the cell's row is visible.
class GridSelectionOverlay : public engine::Component
{
public:
	void HandleCreated() override;

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	// Takes the cell's size and scrolls to its row.
	void GoTo(const engine::SceneObject& inCell);
	void StopScrolling();

	engine::Ref<engine::ScrollView> ScrollRect;
	engine::Ref<engine::UiRect> ScrollRectTrans;
	engine::Ref<engine::UiRect> ScrollContentTrans;
	engine::Ref<engine::GridLayout> Grid;
	engine::Ref<engine::UiRect> _rectTransform;
	int _oldSelectedIndex = -1;

private:
	void CalculateDesiredNormalizedPos(const engine::SceneObject& inCell);
	engine::Task ScrollToItem(float inPosition);

	// Scroll positions at which the cell's row is at the lower and at the upper edge of the view.
	float _desiredMinNormalizedVertPos = 0.0f;
	float _desiredMaxNormalizedVertPos = 1.0f;
	engine::TaskHandle _taskMove;
};
