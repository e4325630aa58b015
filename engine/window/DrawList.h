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

// Meshes that one view shows. They are sorted so that equal ones are drawn in one call: solid ones from near to far,
// so that what is covered costs little, see-through ones from far to near.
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
		std::size_t BoneRows = 0; // three a bone; a stiff mesh has none
		const RenderState* Look = nullptr;
		const engine::Lightmap* Lightmap = nullptr; // none for what moves
		std::uint32_t UnusedFeatures = 0;           // features that change nothing there
		MeshInstance Instance;
	};

	void Clear();
	void Add(const Item& inItem, int inQueue, float inDistance);
	// Room for a skinned mesh's bones, three rows each; to be filled before the next call.
	std::span<std::array<float, 4>> AddBones(std::size_t inCount, Item& outItem);
	bool IsEmpty() const { return m_Items.empty(); }

	// Sorts, and brings everything to the graphics card. Once, before the first draw.
	void Finish();
	// Those with a queue from the first to before the second number. The features are added to every look. The stencil
	// may be told where figures that get an outline are seen, and where the player's own weapon is.
	void Draw(int inFirstQueue, int inEndQueue, std::uint32_t inFeatures, DrawStatistics& ioStatistics,
	          bool inMarksFigures = false) const;
	// All of them with one look in place of their own.
	void DrawAs(const RenderState& inState, const Matrix4& inProjector, DrawStatistics& ioStatistics) const;

private:
	struct Place
	{
		std::uint64_t Key;
		std::uint32_t Item;
	};
	// Places that are drawn in one call.
	struct Run
	{
		std::uint64_t Order; // the queue, then the distance of the nearest
		std::size_t First;
		std::size_t Count;
		std::size_t FirstBoneRow; // of the sorted ones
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
	std::vector<std::array<float, 4>> m_SortedBones; // those of a run in one block
	std::vector<MeshInstance> m_Instances;           // in the order of the places
	StreamBuffer m_InstanceBuffer;
	StreamBuffer m_BoneBuffer;
};

} // namespace engine
