#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{
class Camera;
class LineRenderer;
class Material;
class Mesh;
class MeshRenderer;
struct MeshVertex;
} // namespace engine

struct CustomLineVertex
{
	engine::Vector3 m_Position;
	engine::Color m_Color;
	float m_Width = 1.0f;
};

// A ribbon through points that each have a width and a colour of their own. Its picture may run along it. It fills the
// mesh of the renderer beside it, anew in each frame in which a point has moved.
class LineRenderer2 final : public engine::Component
{
public:
	bool useWorldSpace = false;

	// Before it starts. A new count gives every point the colours and widths between the first and the last one's.
	void SetVertexCount(int inCount);
	int VertexCount() const { return static_cast<int>(m_Points.size()); }
	// No farther from the first point than that.
	void SetPosition(int inIndex, const engine::Vector3& inPosition, float inMaxLength);
	// These show as soon as a point moves.
	void SetWidth(float inStart, float inEnd);
	void SetColor(const engine::Color& inStart, const engine::Color& inEnd);
	void SetWidth(int inIndex, float inWidth);
	void SetColor(int inIndex, const engine::Color& inColor);
	// Turns it to the camera, or to the object's own place without one.
	void UpdateMesh(const engine::Camera* inCamera);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override { SetupLineRenderer(); }
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleStarted() override;
	void HandleUpdate() override;

private:
	void SetupLineRenderer();
	void ScrollTexture();
	bool IsPoint(int inIndex) const { return inIndex >= 0 && inIndex < VertexCount(); }
	engine::Vector3 LocalPosition(const CustomLineVertex& inPoint) const;
	void AddEdges(std::size_t inPoint, const engine::Vector3& inSide, const engine::Vector3& inNormal);

	float m_StartWidth = 1.0f;
	float m_EndWidth = 1.0f;
	engine::Color m_StartColor;
	engine::Color m_EndColor;
	float m_ScrollSpeed = 0.0f; // of the picture, in its lengths a second
	engine::Vector3 m_CameraOffset;

	std::vector<CustomLineVertex> m_Points;
	engine::Vector3 m_CachedLocalPosition;
	bool m_IsDirty = false;
	engine::Ref<engine::MeshRenderer> m_Renderer;
	std::shared_ptr<engine::Material> m_Material;
	std::shared_ptr<engine::Mesh> m_Mesh;
	std::vector<engine::MeshVertex> m_Vertices;
	std::vector<std::uint32_t> m_Indices;
};

// Gives the line beside it fixed points.
class LineRenderer2Initializer final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	std::vector<engine::Vector3> m_Positions;
};

// Lays an ordinary line through the places of objects, once or all the time.
class LineRendererUpdater final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleUpdate() override;

private:
	void UpdatePoints();

	std::vector<engine::Ref<engine::SceneObject>> m_PointList;
	bool m_ConstantUpdate = false;
	engine::Ref<engine::LineRenderer> m_Renderer; // none: the one beside it
};
