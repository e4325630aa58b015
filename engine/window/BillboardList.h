#pragma once

#include "engine/maths/Shapes.h"
#include "engine/render/ShaderTable.h"
#include "engine/window/GlObject.h"
#include "engine/window/StreamBuffer.h"

#include <array>
#include <vector>

namespace engine
{

class LineRenderer;
class Material;
class ParticleSystem;
class Texture;
class TrailRenderer;
struct DrawStatistics;

// Billboards of a view: camera-facing lines, trails and particles.
class BillboardList
{
public:
	void Begin(const Vector3& inEye, const Vector3& inRight, const Vector3& inUp);
	void AddLine(const LineRenderer& inLine);
	void AddTrail(const TrailRenderer& inTrail);
	void AddParticles(ParticleSystem& inSystem);
	// inToNearness: factor and offset from depth to 1 / distance, if PostProcessChain has copied the depth buffer.
	void Draw(Vector2 inToNearness, DrawStatistics& ioStatistics);

private:
	struct Vertex
	{
		Vector3 Position;
		Vector2 Uv;
		std::array<std::uint8_t, 4> Color;
		float Glow;
		float Dissolved;
		float Floor;
		float Size;
	};
	// The triangles of one renderer.
	struct Batch
	{
		float Distance;
		int Layer; // particle systems at the same place are drawn in the order of their objects
		const engine::Texture* Texture;
		bool IsAdditive;
		std::uint32_t FirstIndex;
		std::uint32_t IndexCount;
	};
	struct Point
	{
		Vector3 Position;
		float Width;
		Color Tone;
	};

	void BeginBatch(const Material* inMaterial, const Vector3& inPlace);
	void EndBatch();
	void AddStrip();
	void AddQuad(const Vector3& inMiddle, const Vector3& inRight, const Vector3& inUp, const Color& inColor);
	void Sort();
	void Upload();
	Vector2 InTexture(Vector2 inUv) const;

	Vector3 m_Eye;
	Vector3 m_Right;
	Vector3 m_Up;
	Color m_Tone; // colour of the batch's material
	float m_Glow = 0.0f;
	float m_Dissolved = -1.0f; // of the current particle
	float m_Floor = 0.0f;      // height at which dissolving particles are gone
	float m_Size = 1.0f;       // of the current particle
	std::array<float, 4> m_TextureArea{};
	std::vector<Point> m_Points;
	std::vector<Vertex> m_Vertices;
	std::vector<std::uint32_t> m_Indices;
	std::vector<std::uint32_t> m_SortedIndices;
	std::vector<Batch> m_Batches; // after sorting, neighbours with equal textures are merged

	GlVertexArray m_Array;
	StreamBuffer m_VertexBuffer;
	StreamBuffer m_IndexBuffer;
	bool m_IsDescribed = false;
};

} // namespace engine
