#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{

class RenderTexture;

// Renders the scene to the screen or into a texture. Screen points are pixels from the lower left, with the depth in
// front of the camera as z; viewport points are 0 to 1 across the camera's image. All conversions also work for
// disabled cameras, and on a server.
class Camera final : public Component
{
public:
	enum class ClearMode
	{
		Sky,
		Color,
		Depth,
		Nothing
	};

	void HandleEnabled() override;
	void HandleDisabled() override;

	// The first enabled camera that is marked as main, or nullptr, as on most servers.
	static Camera* Main();
	// The camera that is rendering, for listeners of Renderer::OnWillRender.
	static Camera* Current();
	// All enabled cameras, by ascending depth.
	static const std::vector<Camera*>& All();

	// Vertical, in degrees.
	float FieldOfView() const { return m_FieldOfView; }
	void SetFieldOfView(float inDegrees) { m_FieldOfView = inDegrees; }
	bool IsOrthographic() const { return m_IsOrthographic; }
	void SetOrthographic(bool inIsOrthographic) { m_IsOrthographic = inIsOrthographic; }
	// Half the height of an orthographic camera's view.
	float OrthographicSize() const { return m_OrthographicSize; }
	void SetOrthographicSize(float inSize) { m_OrthographicSize = inSize; }
	float NearPlane() const { return m_NearPlane; }
	void SetNearPlane(float inDistance) { m_NearPlane = inDistance; }
	float FarPlane() const { return m_FarPlane; }
	void SetFarPlane(float inDistance) { m_FarPlane = inDistance; }
	// Width / height. By default that of the viewport; 0 restores the default.
	float Aspect() const;
	void SetAspect(float inAspect) { m_Aspect = inAspect; }

	// Cameras render in ascending order, one over the other.
	float Depth() const { return m_Depth; }
	void SetDepth(float inDepth);
	// Bit mask of the layers that it renders.
	int LayerMask() const { return m_LayerMask; }
	void SetLayerMask(int inMask) { m_LayerMask = inMask; }
	// Bit mask of the layers whose colliders get pointer events through this camera.
	int PointerMask() const { return m_PointerMask; }
	void SetPointerMask(int inMask) { m_PointerMask = inMask; }
	ClearMode Clear() const { return m_Clear; }
	void SetClear(ClearMode inClear) { m_Clear = inClear; }
	const Color& BackgroundColor() const { return m_BackgroundColor; }
	void SetBackgroundColor(const Color& inColor) { m_BackgroundColor = inColor; }
	// The part of the screen that it covers, 0 to 1.
	const Rect& Viewport() const { return m_Viewport; }
	void SetViewport(const Rect& inViewport) { m_Viewport = inViewport; }
	// nullptr: renders to the screen.
	const std::shared_ptr<RenderTexture>& TargetTexture() const { return m_TargetTexture; }
	void SetTargetTexture(std::shared_ptr<RenderTexture> inTexture) { m_TargetTexture = std::move(inTexture); }
	// Target textures update every Interval-th frame.
	int Interval() const { return m_Interval; }
	// Occlusion culling: whether it skips what is hidden behind walls. Only worthwhile where much is hidden.
	bool UsesOcclusionCulling() const { return m_UsesOcclusionCulling; }
	void SetUsesOcclusionCulling(bool inUses) { m_UsesOcclusionCulling = inUses; }
	// Renders everything with this shader instead of its own. With a tag, only renders materials whose value for the
	// tag is that of the shader.
	const std::string& ReplacementShader() const { return m_ReplacementShader; }
	const std::string& ReplacementTag() const { return m_ReplacementTag; }
	void SetReplacementShader(std::string inShader, std::string inTag);

	// Renders once, immediately, into the target texture; for disabled cameras. Does nothing on a server.
	void Render();

	// The viewport in pixels of the screen or of the target texture.
	Rect PixelRect() const;
	Matrix4 WorldToCamera() const;
	Matrix4 Projection() const;
	Vector3 WorldToScreen(const Vector3& inWorld) const;
	Vector3 ScreenToWorld(const Vector3& inScreen) const;
	Ray ScreenToRay(Vector2 inScreen) const;
	Vector3 WorldToViewport(const Vector3& inWorld) const;
	Vector3 ViewportToWorld(const Vector3& inViewport) const;
	Ray ViewportToRay(Vector2 inViewport) const;
	Vector2 ScreenToViewport(Vector2 inScreen) const;
	Vector2 ViewportToScreen(Vector2 inViewport) const;

	static void Describe(TypeDescription& outType);

private:
	// Half the width and height of the view at the given depth.
	Vector2 HalfExtents(float inDepth) const;

	float m_FieldOfView = 60.0f;
	bool m_IsOrthographic = false;
	float m_OrthographicSize = 5.0f;
	float m_NearPlane = 0.1f;
	float m_FarPlane = 200.0f;
	float m_Aspect = 0.0f;
	float m_Depth = 0.0f;
	int m_LayerMask = -1;
	int m_PointerMask = -1;
	ClearMode m_Clear = ClearMode::Sky;
	Color m_BackgroundColor{0.1f, 0.12f, 0.16f, 1.0f};
	Rect m_Viewport{0.0f, 0.0f, 1.0f, 1.0f};
	std::shared_ptr<RenderTexture> m_TargetTexture;
	int m_Interval = 1;
	bool m_UsesOcclusionCulling = true;
	std::string m_ReplacementShader;
	std::string m_ReplacementTag;
	bool m_IsMain = false;
};

// Sets Camera::Current() during its lifetime.
class DrawScope
{
public:
	explicit DrawScope(Camera& inCamera);
	~DrawScope();

private:
	Camera* m_Previous;
};

} // namespace engine
