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
	Overlay, // on top of everything; one world unit is a pixel
	Camera,  // in front of a camera, filling its view
	World    // at its object's position in the world
};

// Draws the UI elements below it in hierarchy order: parents first, later siblings over earlier ones. A nested canvas
// is drawn with its parent canvas, unless it overrides the sorting.
class Canvas final : public Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	// Fits all root canvases to the screen and their cameras. Called once a frame.
	static void UpdateAreas();

	// Returns the nearest canvas on the object or above it, or nullptr.
	static Canvas* Find(const SceneObject& inObject);
	// All enabled canvases, in no particular order. `CanvasBuilder::Order` returns them in drawing order.
	static const std::vector<Canvas*>& All();

	CanvasMode Mode() const { return m_Mode; }
	void SetMode(CanvasMode inMode);
	// For the modes Camera and World: the main camera, unless another one is set. nullptr for overlays.
	engine::Camera* EventCamera() const;
	void SetCamera(engine::Camera* inCamera);
	// Distance from the camera in mode Camera.
	float PlaneDistance() const { return m_PlaneDistance; }
	void SetPlaneDistance(float inDistance);
	// Higher ones are drawn later.
	int SortingOrder() const { return m_SortingOrder; }
	void SetSortingOrder(int inOrder) { m_SortingOrder = inOrder; }
	bool OverridesSorting() const { return m_OverridesSorting; }
	void SetOverridesSorting(bool inOverrides) { m_OverridesSorting = inOverrides; }

	// In the world: drawn over objects in front of it.
	bool IsInFront() const { return m_IsInFront; }
	void SetInFront(bool inIsInFront) { m_IsInFront = inIsInFront; }

	bool IsRoot() const;
	Canvas& RootCanvas() const;
	UiRect& Area() const;
	// Pixels per canvas unit.
	float ScaleFactor() const { return RootCanvas().m_ScaleFactor; }

	// Projects a point of the screen onto the canvas's plane in the world. Returns false if the plane is seen edge-on
	// or lies behind the camera.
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

// Resolution independence (UI scaling): scales the canvas beside it so that its reference size fits the screen.
class CanvasScaler final : public Component
{
public:
	Vector2 ReferenceSize() const { return m_ReferenceSize; }
	void SetReferenceSize(Vector2 inSize) { m_ReferenceSize = inSize; }
	// 0 keeps the reference width, 1 the reference height; values between them mix both. Below 0, the whole reference
	// size stays visible.
	float Match() const { return m_Match; }
	void SetMatch(float inMatch) { m_Match = inMatch; }

	float ScaleFor(Vector2 inPixels) const;

	static void Describe(TypeDescription& outType);

private:
	Vector2 m_ReferenceSize{2048.0f, 1152.0f};
	float m_Match = -1.0f;
};

// Fades or disables everything below it, or lets pointers through.
class CanvasGroup final : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	float Alpha() const { return m_Alpha; }
	void SetAlpha(float inAlpha) { m_Alpha = inAlpha; }
	// Whether elements below it, such as buttons, react.
	bool IsInteractable() const { return m_IsInteractable; }
	void SetInteractable(bool inIsInteractable);
	// Whether the elements below it receive pointers, or what is behind them.
	bool BlocksPointers() const { return m_BlocksPointers; }
	void SetBlocksPointers(bool inBlocks) { m_BlocksPointers = inBlocks; }
	bool IgnoresParentGroups() const { return m_IgnoresParentGroups; }
	// A closing group still covers what is behind it and looks as before, but nothing below it reacts.
	bool IsClosing() const { return m_IsLeaving; }
	void SetClosing(bool inIsLeaving) { m_IsLeaving = inIsLeaving; }

	static void Describe(TypeDescription& outType);

private:
	bool m_IsLeaving = false;
	float m_Alpha = 1.0f;
	bool m_IsInteractable = true;
	bool m_BlocksPointers = true;
	bool m_IgnoresParentGroups = false;
};

} // namespace engine
