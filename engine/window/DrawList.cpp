/*
 * Collects the meshes of a view, sorts them by a 64-bit key, joins neighbours that look alike into
 * runs and draws each run with one instanced call. A skinned item goes through AddBones before Add
 * copies it; after Finish, Draw and DrawAs can run repeatedly. The steps of Finish depend on each
 * other: FindRuns needs sorted places, SortBones needs the runs and writes bone positions into the
 * items, and only then can the instances be copied and uploaded.
 */
#include "engine/window/DrawList.h"

#include "engine/render/BakedLight.h"
#include "engine/render/DrawDevice.h"
#include "engine/window/ShaderCache.h"
#include "engine/window/TextureCache.h"

#include <algorithm>
#include <array>
#include <bit>

namespace engine
{

namespace
{

// Objects from this queue on are sorted back to front. Decals come before it: they do not cover each other, so that
// they need no order.
constexpr int FIRST_SEE_THROUGH_QUEUE = 3000;
// Position of the queue in a sort key.
constexpr int QUEUE_SHIFT = 52;
// Array size in the shader: 16 KB, which every GPU supports. All characters of a draw call share it.
constexpr std::size_t MAX_BONE_ROWS = 1024;
// Every GPU supports uniform buffer offsets that are multiples of this.
constexpr std::size_t BLOCK_ROWS = 256 / sizeof(std::array<float, 4>);

// Blended surfaces do not write depth, so that they do not hide what is drawn behind them later.
void SetBlend(ShaderBlend inBlend)
{
	if (inBlend == ShaderBlend::None)
	{
		glDisable(GL_BLEND);
		glDepthMask(GL_TRUE);
		return;
	}
	glEnable(GL_BLEND);
	glDepthMask(GL_FALSE);
	// The framebuffer's alpha is the bloom strength. Only additive surfaces add to it.
	const GLenum from = inBlend == ShaderBlend::Multiply ? GL_ZERO : GL_SRC_ALPHA;
	// Multiply takes nothing from the source directly but scales the framebuffer by it: 0.5 over
	// 0.8 gives 0.4.
	const GLenum to = inBlend == ShaderBlend::Alpha      ? GL_ONE_MINUS_SRC_ALPHA
	                  : inBlend == ShaderBlend::Additive ? GL_ONE
	                                                     : GL_SRC_COLOR;
	glBlendFuncSeparate(from, to, inBlend == ShaderBlend::Additive ? GL_ONE : GL_ZERO, GL_ONE);
}

// HELD wins if a state is outlined as well. All other looks get 0.
int FigureMark(const RenderState& inState)
{
	return (inState.Features & HELD) != 0 ? DrawList::HELD_MARK : inState.IsOutlined ? DrawList::OUTLINED_MARK : 0;
}

} // namespace

// The runs still refer to the old places until Finish rebuilds them, so that drawing has to wait
// for it.
void DrawList::Clear()
{
	m_Items.clear();
	m_Places.clear();
	m_Bones.clear();
}

// The key has the queue in its top 12 bits. Below the see-through queues, the 20 bits of the group
// come next, which brings equal meshes together, and then the distance, nearest first. From there
// on, the inverted distance comes before the group, which then only breaks ties.
void DrawList::Add(const Item& inItem, int inQueue, float inDistance)
{
	const auto mesh = static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(inItem.Mesh) >> 4);
	// The group is only a hash. Different items may share one, because CanJoin compares the fields
	// themselves.
	const std::uint32_t seed = (inItem.Look->Hash ^ mesh) + inItem.FirstIndex + inItem.UnusedFeatures;
	const std::uint32_t group = seed * 0x9e3779b1u >> 12;
	// Positive floats sort like their bit patterns.
	const std::uint32_t distance = std::bit_cast<std::uint32_t>(std::max(inDistance, 0.0f));
	// 4095 is the largest number that fits into the 12 bits above QUEUE_SHIFT.
	const auto queue = static_cast<std::uint64_t>(std::clamp(inQueue, 0, 4095)) << QUEUE_SHIFT;
	// Distances 1 and 2 have the bits 0x3f800000 and 0x40000000. Inverted, they are 0xc07fffff and
	// 0xbfffffff, so that the farther one sorts first.
	const std::uint64_t rest = inQueue < FIRST_SEE_THROUGH_QUEUE ? static_cast<std::uint64_t>(group) << 32 | distance
	                                                             : static_cast<std::uint64_t>(~distance) << 20 | group;
	m_Places.push_back({queue | rest, static_cast<std::uint32_t>(m_Items.size())});
	m_Items.push_back(inItem);
}

// Growing m_Bones may move it, which invalidates the span of the previous call. With 30 rows in
// use, two bones get FirstBoneRow 30 and a span of 6 rows.
std::span<std::array<float, 4>> DrawList::AddBones(std::size_t inCount, Item& outItem)
{
	outItem.FirstBoneRow = m_Bones.size();
	outItem.BoneRows = inCount * 3;
	m_Bones.resize(m_Bones.size() + outItem.BoneRows);
	return std::span(m_Bones).subspan(outItem.FirstBoneRow);
}

void DrawList::Finish()
{
	std::sort(m_Places.begin(), m_Places.end(), [](const Place& inA, const Place& inB) { return inA.Key < inB.Key; });
	FindRuns();
	SortBones();
	m_Instances.clear();
	// Instance i belongs to place i, so that a run finds its instances at its own First.
	for (const Place& place : m_Places)
	{
		m_Instances.push_back(m_Items[place.Item].Instance);
	}
	m_InstanceBuffer.Fill(GL_ARRAY_BUFFER, m_Instances);
	m_BoneBuffer.Fill(GL_UNIFORM_BUFFER, m_SortedBones);
}

void DrawList::SortBones()
{
	m_SortedBones.clear();
	for (Run& run : m_Runs)
	{
		// CanJoin demands equal BoneRows, so that the first item tells whether the whole run is
		// skinned.
		if (m_Items[m_Places[run.First].Item].BoneRows == 0)
		{
			continue;
		}
		// Rounds up to a multiple of 16 rows, which are 256 bytes: after 18 rows, the next run
		// begins at row 32.
		run.FirstBoneRow = (m_SortedBones.size() + BLOCK_ROWS - 1) / BLOCK_ROWS * BLOCK_ROWS;
		m_SortedBones.resize(run.FirstBoneRow);
		for (std::size_t i = run.First; i < run.First + run.Count; ++i)
		{
			Item& item = m_Items[m_Places[i].Item];
			// Counted from the start of the run, because DrawRun binds the buffer from there. With
			// 60 rows per item, the third item gets 120.
			item.Instance.Rows[0] = static_cast<float>(m_SortedBones.size() - run.FirstBoneRow);
			const auto first = m_Bones.begin() + static_cast<std::ptrdiff_t>(item.FirstBoneRow);
			m_SortedBones.insert(m_SortedBones.end(), first, first + static_cast<std::ptrdiff_t>(item.BoneRows));
		}
	}
	if (!m_SortedBones.empty())
	{
		// OpenGL needs a full-sized block after every offset.
		m_SortedBones.resize(m_SortedBones.size() + MAX_BONE_ROWS);
	}
}

// Compares what Draw and DrawRun read from the first item on behalf of the whole run. Anything
// else they come to read from it has to be compared here too, or the other items would be drawn
// with the wrong value.
bool DrawList::CanJoin(const Item& inFirst, const Item& inNext) const
{
	return inNext.Mesh == inFirst.Mesh && inNext.BoneRows == inFirst.BoneRows &&
	       inNext.FirstIndex == inFirst.FirstIndex && inNext.IndexCount == inFirst.IndexCount &&
	       inNext.UnusedFeatures == inFirst.UnusedFeatures && inNext.Lightmap == inFirst.Lightmap &&
	       (inNext.Look == inFirst.Look || *inNext.Look == *inFirst.Look);
}

void DrawList::FindRuns()
{
	m_Runs.clear();
	for (std::size_t first = 0; first < m_Places.size();)
	{
		const Item& item = m_Items[m_Places[first].Item];
		// The bones of a run have to fit into the shader's array: with 60 rows per item, at most
		// 1024 / 60 = 17 items join.
		const std::size_t most = item.BoneRows > 0 ? first + MAX_BONE_ROWS / item.BoneRows : m_Places.size();
		std::size_t end = first + 1;
		while (end < std::min(most, m_Places.size()) && CanJoin(item, m_Items[m_Places[end].Item]))
		{
			++end;
		}
		// Opaque runs are sorted front to back as well. Transparent ones are in order already.
		const std::uint64_t key = m_Places[first].Key;
		const std::uint64_t queue = key >> QUEUE_SHIFT;
		const bool isSolid = queue < FIRST_SEE_THROUGH_QUEUE;
		// Solid runs drop the group from the key and keep queue and distance. Within a group the
		// places are sorted by distance, so that the first one is the nearest.
		m_Runs.push_back({isSolid ? queue << QUEUE_SHIFT | (key & 0xffffffffu) : key, first, end - first, 0});
		first = end;
	}
	std::sort(m_Runs.begin(), m_Runs.end(), [](const Run& inA, const Run& inB) { return inA.Order < inB.Order; });
}

void DrawList::Draw(int inFirstQueue, int inEndQueue, std::uint32_t inFeatures, DrawStatistics& ioStatistics,
                    bool inMarksFigures) const
{
	for (const Run& run : m_Runs)
	{
		const auto queue = static_cast<int>(run.Order >> QUEUE_SHIFT);
		if (queue < inFirstQueue || queue >= inEndQueue)
		{
			continue;
		}
		const Item& item = m_Items[m_Places[run.First].Item];
		if (inMarksFigures)
		{
			// Blended surfaces get the mask 0, so that the marks behind them survive.
			glStencilMask(item.Look->Blend == ShaderBlend::None ? 0xff : 0);
			glStencilFunc(GL_ALWAYS, FigureMark(*item.Look), 0xff);
		}
		// Looks without LIT take only FOG and FILL from the caller's features.
		const std::uint32_t features = (item.Look->Features & LIT) != 0 ? inFeatures : inFeatures & (FOG | FILL);
		std::uint32_t baked = 0;
		// Looks with BLENDED_LIGHT bring their own lightmaps, which DrawRun binds instead of the
		// item's.
		if ((item.Look->Features & (LIT | BLENDED_LIGHT)) == LIT && item.Lightmap != nullptr)
		{
			baked = LIGHTMAPPED | (item.Lightmap->HasSun ? BAKED_SUN : 0u);
		}
		// UnusedFeatures only holds back features that the caller adds. Those of the look itself
		// stay.
		DrawRun(run, *item.Look, item.Look->Features | (features & ~item.UnusedFeatures) | baked, Matrix4(),
		        ioStatistics);
	}
}

// Runs were joined by the items' own looks, so that items differing only in these still take
// separate draw calls here.
void DrawList::DrawAs(const RenderState& inState, const Matrix4& inProjector, DrawStatistics& ioStatistics) const
{
	for (const Run& run : m_Runs)
	{
		DrawRun(run, inState, inState.Features, inProjector, ioStatistics);
	}
}

void DrawList::DrawRun(const Run& inRun, const RenderState& inState, std::uint32_t inFeatures,
                       const Matrix4& inProjector, DrawStatistics& ioStatistics) const
{
	const Item& item = m_Items[m_Places[inRun.First].Item];
	// Skinning depends on the mesh and not on the render state, so that DrawAs can use one state
	// for rigid and skinned items alike.
	const std::uint32_t features = inFeatures | (item.BoneRows > 0 ? SKINNED : 0u);
	// Precompiles shaders: characters and what they carry dissolve when they die, and glow when they respawn. Compiling
	// only then would stutter in a fight.
	if (inState.IsOutlined && (features & (CUTOUT | RIM | OUTLINE | SILHOUETTE | DEPTH_ONLY)) == 0)
	{
		ShaderCache::Surface(features | CUTOUT);
		ShaderCache::Surface(features | RIM);
	}
	const SurfaceProgram& program = ShaderCache::Surface(features);
	program.Program.Use();
	glUniform4fv(program.Extra, 4, inState.Extra.data());
	glUniform4fv(program.TextureArea, 1, inState.TextureArea.data());
	if ((inFeatures & PROJECTED) != 0)
	{
		glUniformMatrix4fv(program.Projector, 1, GL_FALSE, inProjector.M.data());
	}
	if ((inFeatures & (TEXTURED | PROJECTED)) != 0)
	{
		TextureCache::Bind(MAIN_TEXTURE_UNIT, inState.Texture);
	}
	if ((inFeatures & CUTOUT) != 0)
	{
		TextureCache::Bind(CUTOFF_TEXTURE_UNIT, inState.CutoffTexture);
	}
	if ((inFeatures & BLENDED_LIGHT) != 0)
	{
		glUniform1fv(program.LightmapWeights, RenderState::MAX_LIGHTMAPS, inState.LightmapWeights.data());
		for (std::size_t i = 0; i < RenderState::MAX_LIGHTMAPS; ++i)
		{
			TextureCache::Bind(LIGHTMAP_TEXTURE_UNIT + static_cast<int>(i), inState.Lightmaps[i]);
		}
	}
	else if ((inFeatures & LIGHTMAPPED) != 0)
	{
		TextureCache::Bind(LIGHTMAP_TEXTURE_UNIT, item.Lightmap->Color.get());
	}
	SetBlend(inState.Blend);
	(inFeatures & TWO_SIDED) != 0 ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
	// Inverted hull: only the far side of the outline's shell is drawn, so that the object itself stays visible.
	glCullFace((inFeatures & (OUTLINE | FILL)) == OUTLINE ? GL_FRONT : GL_BACK);
	MeshCache::Bind(*item.Mesh);
	glBindBuffer(GL_ARRAY_BUFFER, m_InstanceBuffer.Name());
	// The byte offset makes the run's first place instance 0 of the draw call.
	MeshCache::PointAtInstances(inRun.First * sizeof(MeshInstance));
	if (item.BoneRows > 0)
	{
		glBindBufferRange(GL_UNIFORM_BUFFER, BONES_BLOCK, m_BoneBuffer.Name(),
		                  static_cast<GLintptr>(inRun.FirstBoneRow * sizeof(m_SortedBones.front())),
		                  MAX_BONE_ROWS * sizeof(m_SortedBones.front()));
	}
	glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(item.IndexCount), GL_UNSIGNED_INT,
	                        reinterpret_cast<const void*>(item.FirstIndex * sizeof(std::uint32_t)),
	                        static_cast<GLsizei>(inRun.Count));
	++ioStatistics.DrawCalls;
	// Counts every instance: 300 indices drawn 4 times add 400 triangles.
	ioStatistics.Triangles += static_cast<int>(item.IndexCount / 3 * inRun.Count);
}

} // namespace engine
