#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/window/MeshCache.h"
#include "engine/window/RenderState.h"
#include "engine/window/StreamBuffer.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace engine
{

class Mesh;
struct DrawStatistics;
struct Lightmap;

// Draw call batching and instancing for the meshes of one view. Opaque ones are sorted front to back, to reduce
// overdraw, and transparent ones back to front (transparency sorting).
class DrawList
{
public:
	static constexpr int OUTLINED_MARK = 0x40;
	static constexpr int HELD_MARK = 0x80;

	struct Item
	{
		const engine::Mesh* Mesh = nullptr;
		std::uint32_t FirstIndex = 0;
		std::uint32_t IndexCount = 0;
		std::size_t FirstBoneRow = 0;
		std::size_t BoneRows = 0; // three per bone; 0 for rigid meshes
		const RenderState* Look = nullptr;
		const engine::Lightmap* Lightmap = nullptr; // nullptr for dynamic objects
		std::uint32_t UnusedFeatures = 0;           // features that make no difference here
		MeshInstance Instance;
	};

	void Clear();
	void Add(const Item& inItem, int inQueue, float inDistance);
	// Allocates the bone matrices of a skinned mesh, three rows each. Fill them in before the next call.
	std::span<std::array<float, 4>> AddBones(std::size_t inCount, Item& outItem);
	bool IsEmpty() const { return m_Items.empty(); }

	// Sorts everything and uploads it to the GPU. Call it once, before the first draw.
	void Finish();
	// Draws the items whose queue is at least inFirstQueue and below inEndQueue. Adds the features to every render
	// state. Optionally marks outlined characters and the player's own weapon in the stencil buffer.
	void Draw(int inFirstQueue, int inEndQueue, std::uint32_t inFeatures, DrawStatistics& ioStatistics,
	          bool inMarksFigures = false) const;
	// Draws all items with one render state instead of their own.
	void DrawAs(const RenderState& inState, const Matrix4& inProjector, DrawStatistics& ioStatistics) const;

private:
	struct Place
	{
		std::uint64_t Key;
		std::uint32_t Item;
	};
	// Places that are drawn in one instanced draw call.
	struct Run
	{
		std::uint64_t Order; // render queue, then distance of the nearest item
		std::size_t First;
		std::size_t Count;
		std::size_t FirstBoneRow; // in m_SortedBones
	};

	void FindRuns();
	void SortBones();
	bool CanJoin(const Item& inFirst, const Item& inNext) const;
	void DrawRun(const Run& inRun, const RenderState& inState, std::uint32_t inFeatures, const Matrix4& inProjector,
	             DrawStatistics& ioStatistics) const;

	std::vector<Item> m_Items;
	std::vector<Place> m_Places;
	std::vector<Run> m_Runs;
	std::vector<std::array<float, 4>> m_Bones;
	std::vector<std::array<float, 4>> m_SortedBones; // contiguous for each run
	std::vector<MeshInstance> m_Instances;           // in the order of m_Places
	StreamBuffer m_InstanceBuffer;
	StreamBuffer m_BoneBuffer;
};

} // namespace engine
