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

// Camera-facing ribbon through points that each have a width and a colour. Its texture can scroll. Rebuilds the mesh of
// the renderer on the same object in each frame in which a point has moved.
class LineRenderer2 final : public engine::Component
{
public:
	bool useWorldSpace = false;

	// Call it before the component starts. A new count resets the colours and widths of all points, interpolated from
	// the first to the last.
	void SetVertexCount(int inCount);
	int VertexCount() const { return static_cast<int>(m_Points.size()); }
	// The point is kept within inMaxLength of the first one.
	void SetPosition(int inIndex, const engine::Vector3& inPosition, float inMaxLength);
	// These changes become visible when a point moves.
	void SetWidth(float inStart, float inEnd);
	void SetColor(const engine::Color& inStart, const engine::Color& inEnd);
	void SetWidth(int inIndex, float inWidth);
	void SetColor(int inIndex, const engine::Color& inColor);
	// Rebuilds the ribbon so that it faces the camera, or the object's origin if inCamera is nullptr.
	void UpdateMesh(const engine::Camera* inCamera);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override { SetupLineRenderer(); }
	void HandleEnabled() override;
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
	float m_ScrollSpeed = 0.0f; // texture scrolling, in texture lengths per second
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

// Gives the LineRenderer2 on the same object fixed points.
class LineRenderer2Initializer final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	std::vector<engine::Vector3> m_Positions;
};

// Sets the points of an engine::LineRenderer to the positions of objects, once or in each frame.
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
	engine::Ref<engine::LineRenderer> m_Renderer; // unset: the one on the same object
};
