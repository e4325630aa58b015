/*
 * Fits canvases to the screen or to a camera's view and converts points between screen and world.
 * UpdateAreas goes through the shared list of enabled canvases once a frame, and the setters that
 * affect the fit apply it at once. UpdateArea finds the area in pixels, gets the scale from the
 * CanvasScaler beside it, then sets pose, scale and size. Canvases and groups also enter
 * themselves into the UiRect of their object while they are enabled.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<Canvas> CANVAS("Canvas");
const Registration<CanvasScaler> CANVAS_SCALER("CanvasScaler");
const Registration<CanvasGroup> CANVAS_GROUP("CanvasGroup");

// Holds plain pointers without owning them, so HandleDisabled must run before a canvas is
// destroyed.
std::vector<Canvas*> g_RunningCanvases;

} // namespace

void Canvas::HandleCreated()
{
	UpdateArea();
}

void Canvas::HandleEnabled()
{
	g_RunningCanvases.push_back(this);
	Area().m_Parts.Canvas = this;
	// UpdateAreas skips disabled canvases, so the screen may have changed in the meantime.
	UpdateArea();
}

void Canvas::HandleDisabled()
{
	std::erase(g_RunningCanvases, this);
	Area().m_Parts.Canvas = nullptr;
}

const std::vector<Canvas*>& Canvas::All()
{
	return g_RunningCanvases;
}

Canvas* Canvas::Find(const SceneObject& inObject)
{
	return inObject.GetComponentInParents<Canvas>();
}

void Canvas::SetMode(CanvasMode inMode)
{
	m_Mode = inMode;
	UpdateArea();
}

Camera* Canvas::EventCamera() const
{
	// The root's mode and camera decide; those of a nested canvas are ignored.
	const Canvas& root = RootCanvas();
	if (root.m_Mode == CanvasMode::Overlay)
	{
		return nullptr;
	}
	return root.m_Camera ? root.m_Camera.Get() : Camera::Main();
}

void Canvas::SetCamera(Camera* inCamera)
{
	m_Camera = inCamera;
	UpdateArea();
}

void Canvas::SetPlaneDistance(float inDistance)
{
	m_PlaneDistance = inDistance;
	UpdateArea();
}

Canvas& Canvas::RootCanvas() const
{
	const Canvas* root = this;
	// Goes up to the top instead of stopping at the first canvas, as canvases can be nested
	// several levels deep.
	for (const SceneObject* object = Holder().Parent(); object != nullptr; object = object->Parent())
	{
		if (const Canvas* above = object->GetComponent<Canvas>())
		{
			root = above;
		}
	}
	return const_cast<Canvas&>(*root);
}

bool Canvas::IsRoot() const
{
	return &RootCanvas() == this;
}

UiRect& Canvas::Area() const
{
	return UiRect::Get(Holder());
}

void Canvas::UpdateAreas()
{
	// By index with a fresh size each time, so the loop stays valid if the list grows meanwhile.
	for (std::size_t i = 0; i < g_RunningCanvases.size(); ++i)
	{
		g_RunningCanvases[i]->UpdateArea();
	}
}

void Canvas::UpdateArea()
{
	// A canvas in the world keeps its own pose and size, and a nested one is not fitted to the
	// screen.
	if (m_Mode == CanvasMode::World || !IsRoot())
	{
		return;
	}
	const Camera* camera = EventCamera();
	// Without a camera, the last pose and size remain.
	if (m_Mode == CanvasMode::Camera && camera == nullptr)
	{
		return;
	}
	const Rect screen{0.0f, 0.0f, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
	const Rect pixels = camera != nullptr ? camera->PixelRect() : screen;
	const auto* scaler = GetComponent<CanvasScaler>();
	m_ScaleFactor = scaler != nullptr ? scaler->ScaleFor({pixels.Width, pixels.Height}) : 1.0f;

	Vector3 center{pixels.Center().X, pixels.Center().Y, 0.0f};
	float unit = m_ScaleFactor;
	if (camera != nullptr)
	{
		center.Z = m_PlaneDistance;
		const Vector3 top = camera->ScreenToWorld({center.X, pixels.Top(), m_PlaneDistance});
		center = camera->ScreenToWorld(center);
		// Half the height of the view at the plane, doubled and divided by the pixels, is the
		// world size of a pixel. If the view is 10 units high with 1080 pixels and a scale of 1.5,
		// a canvas unit is about 0.0139 world units.
		unit *= Distance(center, top) * 2.0f / pixels.Height;
	}
	MoveTo(center, camera != nullptr ? camera->Holder().Rotation() : Quaternion::Identity(), unit);
	// The size is in canvas units: 1920 x 1080 pixels at a scale of 0.9375 make 2048 x 1152.
	Area().SetSizeDelta(Vector2{pixels.Width, pixels.Height} / m_ScaleFactor);
}

void Canvas::MoveTo(const Vector3& inPosition, const Quaternion& inRotation, float inScale)
{
	// Only on changes, because moving the canvas makes everything on it recompute its position.
	SceneObject& object = Holder();
	if (!(object.Position() == inPosition) || !(object.Rotation() == inRotation))
	{
		object.SetPose(inPosition, inRotation);
	}
	// Comparing X is enough as long as the scale is set here, where all three axes get the same
	// value.
	if (object.LocalScale().X != inScale)
	{
		object.SetLocalScale({inScale, inScale, inScale});
	}
}

bool Canvas::ScreenToWorld(Vector2 inScreen, Vector3& outWorld) const
{
	const Camera* camera = EventCamera();
	if (camera == nullptr)
	{
		// In an overlay a world unit is a pixel, so the point stays as it is. For the other modes,
		// a missing camera means failure.
		outWorld = {inScreen.X, inScreen.Y, 0.0f};
		return RootCanvas().m_Mode == CanvasMode::Overlay;
	}
	const Ray ray = camera->ScreenToRay(inScreen);
	const Vector3 normal = Holder().Forward();
	const float slope = Dot(normal, ray.Direction);
	// If the plane is seen edge-on, this divides by about 0. The check comes at the end, so
	// outWorld must not be used when the result is false.
	const float distance = Dot(normal, Holder().Position() - ray.Origin) / slope;
	outWorld = ray.PointAt(distance);
	return std::abs(slope) > 1e-6f && distance >= 0.0f;
}

Vector2 Canvas::WorldToScreen(const Vector3& inWorld) const
{
	const Camera* camera = EventCamera();
	const Vector3 screen = camera != nullptr ? camera->WorldToScreen(inWorld) : inWorld;
	return {screen.X, screen.Y};
}

void Canvas::Describe(TypeDescription& outType)
{
	outType.Field("Mode", &Canvas::m_Mode);
	outType.Field("Camera", &Canvas::m_Camera);
	outType.Field("PlaneDistance", &Canvas::m_PlaneDistance);
	outType.Field("SortingOrder", &Canvas::m_SortingOrder);
	outType.Field("OverridesSorting", &Canvas::m_OverridesSorting);
}

float CanvasScaler::ScaleFor(Vector2 inPixels) const
{
	// Both reference sides must be other than 0.
	const float byWidth = inPixels.X / m_ReferenceSize.X;
	const float byHeight = inPixels.Y / m_ReferenceSize.Y;
	if (m_Match < 0.0f)
	{
		// The smaller factor wins: 2048 x 576 pixels give 1 and 0.5 with the default reference
		// size, so the canvas becomes 4096 x 1152 units.
		return std::min(byWidth, byHeight);
	}
	// In logarithms, so that halfway between "twice" and "half" is no change.
	return std::exp2(Lerp(std::log2(byWidth), std::log2(byHeight), m_Match));
}

void CanvasScaler::Describe(TypeDescription& outType)
{
	outType.Field("ReferenceSize", &CanvasScaler::m_ReferenceSize);
	outType.Field("Match", &CanvasScaler::m_Match);
}

void CanvasGroup::HandleEnabled()
{
	UiRect::Get(Holder()).m_Parts.Group = this;
}

void CanvasGroup::HandleDisabled()
{
	UiRect::Get(Holder()).m_Parts.Group = nullptr;
}

void CanvasGroup::SetInteractable(bool inIsInteractable)
{
	// Setting the same value again skips the search through all children.
	if (m_IsInteractable != inIsInteractable)
	{
		// Must change before the loop, so that UpdateState can see the new value.
		m_IsInteractable = inIsInteractable;
		for (Selectable* selectable : Holder().GetComponentsInChildren<Selectable>())
		{
			selectable->UpdateState();
		}
	}
}

void CanvasGroup::Describe(TypeDescription& outType)
{
	outType.Field("Alpha", &CanvasGroup::m_Alpha);
	outType.Field("IsInteractable", &CanvasGroup::m_IsInteractable);
	outType.Field("BlocksPointers", &CanvasGroup::m_BlocksPointers);
	outType.Field("IgnoresParentGroups", &CanvasGroup::m_IgnoresParentGroups);
}

} // namespace engine
