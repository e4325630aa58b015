#pragma once

#include "engine/maths/Shapes.h"
#include "engine/maths/Vector.h"
#include "game/core/pools/PooledComponent.h"

namespace engine
{
class Camera;
class Canvas;
class Image;
} // namespace engine

// A mark on the screen for something in the world. It follows its target after all updates, as the player's camera
// sees it, and is switched off without one.
class IndicatorHUDBase : public PooledComponent
{
public:
	engine::SceneObject* TrackedTransform() const { return m_TrackedTransform.Get(); }
	// Switches the mark on or off with it.
	void SetTrackedTransform(engine::SceneObject* inTarget);
	// In the world, added to the target's place.
	void SetOffset(const engine::Vector3& inOffset) { m_Offset = inOffset; }

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;
	// Lets go of what the mark has bound to its target.
	virtual void CleanUp() {}

	// To the border in the target's direction. Points are pixels, and z the depth: less than 0 is behind the camera.
	static engine::Vector2 ClampScreenVector(const engine::Vector3& inPoint);
	static engine::Vector2 ScreenSize(); // pixels
	static float TouchControlsWidth();   // of its width, at the right, for the buttons on phones
	static engine::Rect PlaceOnScreen(engine::SceneObject& inElement);

	// A class that overrides one of these calls it as well.
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleLateUpdate() override;
	void HandleDestroyed() override { CleanUp(); }

protected:
	// Whether a wall or the like, or somebody who is clearly nearer, stands before that point of the target.
	bool IsHidden(const engine::Vector3& inPoint, const engine::Camera& inCamera) const;

	virtual void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) = 0;

	// Also while the camera draws a smaller picture than the screen's.
	static engine::Vector3 WorldToScreen(const engine::Camera& inCamera, const engine::Vector3& inPoint);
	void MoveToScreen(engine::Vector2 inPoint);
	// Beside the mark, pointing away from it.
	void RotateArrow(engine::Vector2 inDirection);

	static inline float m_ScreenBorder = 130.0f; // pixels that stay free at every edge
	static inline float m_ScreenBorderX = 0.0f;  // and more at the sides
	static inline float m_ScreenBorderY = 0.0f;  // and more below

	engine::Ref<engine::Image> m_Arrow; // may be none

private:
	int m_ArrowOffset = 100; // canvas units from the middle
	engine::Vector3 m_Offset;
	engine::Ref<engine::SceneObject> m_TrackedTransform;
	engine::Ref<engine::Canvas> m_Canvas; // the root
};
