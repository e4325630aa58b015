#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"

#include <vector>

namespace engine
{

class Camera;
class UiRect;

enum class CanvasMode
{
	Overlay, // over everything; one unit of the world is a pixel
	Camera,  // in front of a camera, filling its picture
	World    // where its object stands
};

// Draws the screen elements below it, in their order in the hierarchy: parents first, later siblings over earlier ones.
// A canvas below another one is drawn with it, unless it overrides the sorting.
class Canvas final : public Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	// Lets all roots follow the screen's size and their cameras. For the frame alone.
	static void UpdateAreas();

	// The nearest one, on the object itself or above it; none when it is on no canvas.
	static Canvas* Find(const SceneObject& inObject);
	// All that run, in the order in which they are drawn.
	static const std::vector<Canvas*>& All();

	CanvasMode Mode() const { return m_Mode; }
	void SetMode(CanvasMode inMode);
	// For the modes Camera and World; the main camera unless it is set.
	engine::Camera* EventCamera() const;
	void SetCamera(engine::Camera* inCamera);
	// How far in front of its camera it stands.
	float PlaneDistance() const { return m_PlaneDistance; }
	void SetPlaneDistance(float inDistance);
	// Higher ones are drawn later.
	int SortingOrder() const { return m_SortingOrder; }
	void SetSortingOrder(int inOrder) { m_SortingOrder = inOrder; }
	bool OverridesSorting() const { return m_OverridesSorting; }
	void SetOverridesSorting(bool inOverrides) { m_OverridesSorting = inOverrides; }

	// In the world: over whatever stands before it.
	bool IsInFront() const { return m_IsInFront; }
	void SetInFront(bool inIsInFront) { m_IsInFront = inIsInFront; }

	bool IsRoot() const;
	Canvas& RootCanvas() const;
	UiRect& Area() const;
	// Pixels for one canvas unit.
	float ScaleFactor() const { return RootCanvas().m_ScaleFactor; }

	// The place on the canvas's plane, in the world, that is under a point of the screen. False when the plane is seen
	// from its edge or lies behind the camera.
	bool ScreenToWorld(Vector2 inScreen, Vector3& outWorld) const;
	Vector2 WorldToScreen(const Vector3& inWorld) const;

	static void Describe(TypeDescription& outType);

private:
	void UpdateArea();
	void MoveTo(const Vector3& inPosition, const Quaternion& inRotation, float inScale);

	CanvasMode m_Mode = CanvasMode::Overlay;
	Ref<engine::Camera> m_Camera;
	float m_PlaneDistance = 5.0f;
	int m_SortingOrder = 0;
	bool m_OverridesSorting = false;
	bool m_IsInFront = false;
	float m_ScaleFactor = 1.0f;
};

// Lets the canvas beside it be as large as the picture that its screens were made for, however many pixels there are.
class CanvasScaler final : public Component
{
public:
	Vector2 ReferenceSize() const { return m_ReferenceSize; }
	void SetReferenceSize(Vector2 inSize) { m_ReferenceSize = inSize; }
	// 0 keeps the reference width, 1 the reference height, in between mixes them. Less than 0 keeps all of the
	// reference size in sight.
	float Match() const { return m_Match; }
	void SetMatch(float inMatch) { m_Match = inMatch; }

	float ScaleFor(Vector2 inPixels) const;

	static void Describe(TypeDescription& outType);

private:
	Vector2 m_ReferenceSize{2048.0f, 1152.0f};
	float m_Match = -1.0f;
};

// Fades, blocks or silences everything below it.
class CanvasGroup final : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	float Alpha() const { return m_Alpha; }
	void SetAlpha(float inAlpha) { m_Alpha = inAlpha; }
	// Whether buttons and the like below it react.
	bool IsInteractable() const { return m_IsInteractable; }
	void SetInteractable(bool inIsInteractable);
	// Whether pointers meet what is below it, or what is behind.
	bool BlocksPointers() const { return m_BlocksPointers; }
	void SetBlocksPointers(bool inBlocks) { m_BlocksPointers = inBlocks; }
	bool IgnoresParentGroups() const { return m_IgnoresParentGroups; }
	// What goes away still covers the things behind it, and looks as before, but nothing below it reacts.
	bool IsClosing() const { return m_IsLeaving; }
	void SetLeaving(bool inIsLeaving) { m_IsLeaving = inIsLeaving; }

	static void Describe(TypeDescription& outType);

private:
	bool m_IsLeaving = false;
	float m_Alpha = 1.0f;
	bool m_IsInteractable = true;
	bool m_BlocksPointers = true;
	bool m_IgnoresParentGroups = false;
};

} // namespace engine
