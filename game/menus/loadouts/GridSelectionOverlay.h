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

// On the way to the target, alike however long the frames are.
float SpringLerp(float inFrom, float inTo, float inStrength, float inDeltaTime);

} // namespace NewMenus::Utils

// Lies over the selected cell of a grid with what can be done with it; the grid scrolls until the cell's row is to be
// seen.
class GridSelectionOverlay : public engine::Component
{
public:
	void HandleCreated() override;

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	// Takes the cell's size, and brings its row into view.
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

	// Of the scroll view, with the cell's row at its lower and at its upper edge.
	float _desiredMinNormalizedVertPos = 0.0f;
	float _desiredMaxNormalizedVertPos = 1.0f;
	engine::TaskHandle _taskMove;
};
