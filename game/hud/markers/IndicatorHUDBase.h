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

// HUD marker for an object in the world. Follows its target on the player's screen, after all updates. Disabled while
// it has no target.
class IndicatorHUDBase : public PooledComponent
{
public:
	engine::SceneObject* TrackedTransform() const { return m_TrackedTransform.Get(); }
	// Also enables the marker, or disables it if inTarget is nullptr.
	void SetTrackedTransform(engine::SceneObject* inTarget);
	// In world space, added to the target's position.
	void SetOffset(const engine::Vector3& inOffset) { m_Offset = inOffset; }

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;
	// Releases what the marker has bound to its target.
	virtual void CleanUp() {}

	// Off-screen marker (off-screen indicator): clamps the point to the screen border in the target's direction.
	// Pixels; z is the depth, negative behind the camera.
	static engine::Vector2 ClampScreenVector(const engine::Vector3& inPoint);
	static engine::Vector2 ScreenSize(); // in pixels
	static float TouchControlsWidth();   // pixels at the right edge; 0 on PC
	static engine::Rect PlaceOnScreen(engine::SceneObject& inElement);

	// Derived classes that override these must call the base version.
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleLateUpdate() override;

protected:
	// Whether that point of the target is occluded by the level, or by a character that is clearly nearer.
	bool IsHidden(const engine::Vector3& inPoint, const engine::Camera& inCamera) const;

	virtual void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) = 0;

	// Returns pixels of the screen, also if the camera renders at a lower resolution.
	static engine::Vector3 WorldToScreen(const engine::Camera& inCamera, const engine::Vector3& inPoint);
	void MoveToScreen(engine::Vector2 inPoint);
	// Places the arrow beside the marker, pointing away from it.
	void RotateArrow(engine::Vector2 inDirection);

	static inline float m_ScreenBorder = 130.0f; // margin at every screen edge, in pixels
	static inline float m_ScreenBorderX = 0.0f;  // additional margin at the left and right
	static inline float m_ScreenBorderY = 0.0f;  // additional margin at the bottom

	engine::Ref<engine::Image> m_Arrow; // optional

private:
	int m_ArrowOffset = 100; // canvas units from the marker's centre
	engine::Vector3 m_Offset;
	engine::Ref<engine::SceneObject> m_TrackedTransform;
	engine::Ref<engine::Canvas> m_Canvas; // root canvas
};
