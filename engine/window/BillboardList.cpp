#include "engine/window/BillboardList.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/TrailRenderer.h"
#include "engine/window/RenderState.h"
#include "engine/window/ShaderCache.h"
#include "engine/window/TextureCache.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <tuple>
#include <utility>

namespace engine
{

void BillboardList::Begin(const Vector3& inEye, const Vector3& inRight, const Vector3& inUp)
{
	m_Eye = inEye;
	m_Right = inRight;
	m_Up = inUp;
	m_Vertices.clear();
	m_Indices.clear();
	m_Batches.clear();
}

void BillboardList::BeginBatch(const Material* inMaterial, const Vector3& inPlace)
{
	Batch batch{Distance(inPlace, m_Eye), 0, nullptr, false, static_cast<std::uint32_t>(m_Indices.size()), 0};
	m_Tone = Color();
	m_Glow = 0.0f;
	m_TextureArea = {0.0f, 0.0f, 1.0f, 1.0f};
	if (inMaterial != nullptr)
	{
		const GpuMaterial& look = GpuMaterial::Find(*inMaterial);
		m_Tone = look.MainColor;
		batch.Texture = look.Surface.Texture;
		batch.IsAdditive = look.Surface.Blend == ShaderBlend::Additive;
		m_Glow = static_cast<float>(look.Emission[3]) / 255.0f;
		m_TextureArea = look.Surface.TextureArea;
	}
	m_Batches.push_back(batch);
}

void BillboardList::EndBatch()
{
	m_Batches.back().IndexCount = static_cast<std::uint32_t>(m_Indices.size()) - m_Batches.back().FirstIndex;
}

Vector2 BillboardList::InTexture(Vector2 inUv) const
{
	return {m_TextureArea[0] + inUv.X * m_TextureArea[2], m_TextureArea[1] + inUv.Y * m_TextureArea[3]};
}

void BillboardList::AddLine(const LineRenderer& inLine)
{
	const std::vector<Vector3>& positions = inLine.Positions();
	if (positions.size() < 2)
	{
		return;
	}
	m_Points.clear();
	for (std::size_t i = 0; i < positions.size(); ++i)
	{
		const float along = static_cast<float>(i) / static_cast<float>(positions.size() - 1);
		m_Points.push_back({inLine.IsInWorldSpace() ? positions[i] : inLine.Holder().TransformPoint(positions[i]),
		                    Lerp(inLine.StartWidth(), inLine.EndWidth(), along),
		                    Lerp(inLine.StartColor(), inLine.EndColor(), along)});
	}
	BeginBatch(inLine.SharedMaterial().get(), m_Points.front().Position);
	AddStrip();
	EndBatch();
}

void BillboardList::AddTrail(const TrailRenderer& inTrail)
{
	m_Points.clear();
	const double now = Time::Now();
	for (const TrailRenderer::Point& point : inTrail.Points())
	{
		const float age = static_cast<float>(now - point.Time) / std::max(inTrail.Length(), 1e-3f);
		m_Points.push_back({point.Position, Lerp(inTrail.StartWidth(), inTrail.EndWidth(), age),
		                    Lerp(inTrail.StartColor(), inTrail.EndColor(), age)});
	}
	if (m_Points.size() >= 2)
	{
		BeginBatch(inTrail.SharedMaterial().get(), m_Points.back().Position);
		AddStrip();
		EndBatch();
	}
}

void BillboardList::AddStrip()
{
	const auto first = static_cast<std::uint32_t>(m_Vertices.size());
	for (std::size_t i = 0; i < m_Points.size(); ++i)
	{
		const Point& point = m_Points[i];
		const Vector3 way =
		    m_Points[std::min(i + 1, m_Points.size() - 1)].Position - m_Points[i > 0 ? i - 1 : 0].Position;
		const Vector3 side = Cross(way, m_Eye - point.Position).Normalized() * (point.Width * 0.5f);
		const float along = static_cast<float>(i) / static_cast<float>(m_Points.size() - 1);
		const std::array<std::uint8_t, 4> color = (point.Tone * m_Tone).ToBytes();
		m_Vertices.push_back(
		    {point.Position - side, InTexture({along, 0.0f}), color, m_Glow, m_Dissolved, m_Floor, m_Size});
		m_Vertices.push_back(
		    {point.Position + side, InTexture({along, 1.0f}), color, m_Glow, m_Dissolved, m_Floor, m_Size});
	}
	for (std::uint32_t i = first; i + 3 < m_Vertices.size(); i += 2)
	{
		m_Indices.insert(m_Indices.end(), {i, i + 1, i + 2, i + 2, i + 1, i + 3});
	}
}

void BillboardList::AddParticles(ParticleSystem& inSystem)
{
	const std::vector<Particle>& particles = inSystem.Particles();
	if (particles.empty())
	{
		return;
	}
	const SceneObject& holder = inSystem.Holder();
	BeginBatch(inSystem.SharedMaterial().get(), holder.Position());
	m_Batches.back().Layer = holder.SiblingIndex();
	m_Floor = inSystem.FloorHeight();
	for (const Particle& particle : particles)
	{
		const bool isInWorld = inSystem.IsInWorldSpace();
		const Vector3 middle = isInWorld ? particle.Position : holder.TransformPoint(particle.Position);
		m_Size = inSystem.SizeAt(particle);
		const float half = m_Size * 0.5f;
		Vector3 right = m_Right;
		Vector3 up = m_Up;
		if (inSystem.ParticleFacing() == ParticleSystem::Facing::Velocity)
		{
			const Vector3 way = isInWorld ? particle.Velocity : holder.TransformDirection(particle.Velocity);
			right = way.Normalized() * (1.0f + way.Length() * inSystem.Stretch() / std::max(half * 2.0f, 1e-3f));
			up = Cross(way, m_Eye - middle).Normalized();
		}
		else
		{
			if (inSystem.ParticleFacing() == ParticleSystem::Facing::Ground)
			{
				right = Vector3::Right();
				up = Vector3::Forward();
			}
			const float angle = particle.Rotation * DEGREES_TO_RADIANS;
			const Vector3 turned = right * std::cos(angle) + up * std::sin(angle);
			up = up * std::cos(angle) - right * std::sin(angle);
			right = turned;
		}
		m_Dissolved = inSystem.DissolvedAt(particle);
		AddQuad(middle, right * half, up * half, inSystem.ColorAt(particle) * m_Tone);
	}
	m_Dissolved = -1.0f;
	EndBatch();
}

void BillboardList::AddQuad(const Vector3& inMiddle, const Vector3& inRight, const Vector3& inUp, const Color& inColor)
{
	const auto first = static_cast<std::uint32_t>(m_Vertices.size());
	const std::array<std::uint8_t, 4> color = inColor.ToBytes();
	m_Vertices.push_back(
	    {inMiddle - inRight - inUp, InTexture({0.0f, 0.0f}), color, m_Glow, m_Dissolved, m_Floor, m_Size});
	m_Vertices.push_back(
	    {inMiddle - inRight + inUp, InTexture({0.0f, 1.0f}), color, m_Glow, m_Dissolved, m_Floor, m_Size});
	m_Vertices.push_back(
	    {inMiddle + inRight + inUp, InTexture({1.0f, 1.0f}), color, m_Glow, m_Dissolved, m_Floor, m_Size});
	m_Vertices.push_back(
	    {inMiddle + inRight - inUp, InTexture({1.0f, 0.0f}), color, m_Glow, m_Dissolved, m_Floor, m_Size});
	m_Indices.insert(m_Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

// Back to front. Additive batches come last, grouped by texture, since their order does not matter and more of them can
// be merged.
void BillboardList::Sort()
{
	std::sort(m_Batches.begin(), m_Batches.end(), [](const Batch& inA, const Batch& inB) {
		return std::make_tuple(inA.IsAdditive, inA.IsAdditive ? inA.Texture : nullptr, -inA.Distance, inA.Layer) <
		       std::make_tuple(inB.IsAdditive, inB.IsAdditive ? inB.Texture : nullptr, -inB.Distance, inB.Layer);
	});
	m_SortedIndices.clear();
	std::size_t joined = 0;
	for (const Batch batch : m_Batches)
	{
		const auto first = static_cast<std::uint32_t>(m_SortedIndices.size());
		const auto from = m_Indices.begin() + batch.FirstIndex;
		m_SortedIndices.insert(m_SortedIndices.end(), from, from + batch.IndexCount);
		Batch* const last = joined > 0 ? &m_Batches[joined - 1] : nullptr;
		if (last != nullptr && last->IsAdditive == batch.IsAdditive && last->Texture == batch.Texture)
		{
			last->IndexCount += batch.IndexCount;
			continue;
		}
		m_Batches[joined] = batch;
		m_Batches[joined++].FirstIndex = first;
	}
	m_Batches.resize(joined);
}

void BillboardList::Upload()
{
	glBindVertexArray(m_Array.Name());
	m_VertexBuffer.Fill(GL_ARRAY_BUFFER, m_Vertices);
	m_IndexBuffer.Fill(GL_ELEMENT_ARRAY_BUFFER, m_SortedIndices);
	if (!std::exchange(m_IsDescribed, true))
	{
		const auto at = [](std::size_t inOffset) { return reinterpret_cast<const void*>(inOffset); };
		glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, Position)));
		glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, Uv)));
		glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, Color)));
		glVertexAttribPointer(3, 1, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, Glow)));
		glVertexAttribPointer(4, 1, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, Dissolved)));
		glVertexAttribPointer(5, 1, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, Floor)));
		glVertexAttribPointer(6, 1, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, Size)));
		for (const GLuint place : {0u, 1u, 2u, 3u, 4u, 5u, 6u})
		{
			glEnableVertexAttribArray(place);
		}
	}
}

void BillboardList::Draw(Vector2 inToNearness, DrawStatistics& ioStatistics)
{
	// Compiles both for the first frame. Otherwise the first shot would stutter.
	const std::array<const GlProgram*, 2> programs = {&ShaderCache::Billboard(false), &ShaderCache::Billboard(true)};
	if (m_Indices.empty())
	{
		return;
	}
	Sort();
	Upload();
	for (const GlProgram* program : programs)
	{
		program->Use();
		glUniform4f(program->Uniform("u_Extra"), inToNearness.X, inToNearness.Y, 0.0f, 0.0f);
	}
	glEnable(GL_BLEND);
	glDepthMask(GL_FALSE);
	glDisable(GL_CULL_FACE);
	for (const Batch& batch : m_Batches)
	{
		programs[batch.IsAdditive ? 1 : 0]->Use();
		glBlendFuncSeparate(batch.IsAdditive ? GL_ONE : GL_SRC_ALPHA,
		                    batch.IsAdditive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, batch.IsAdditive ? GL_ONE : GL_ZERO,
		                    GL_ONE);
		TextureCache::Bind(MAIN_TEXTURE_UNIT, batch.Texture);
		glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.IndexCount), GL_UNSIGNED_INT,
		               reinterpret_cast<const void*>(batch.FirstIndex * sizeof(std::uint32_t)));
		++ioStatistics.DrawCalls;
		ioStatistics.Triangles += static_cast<int>(batch.IndexCount / 3);
	}
}

} // namespace engine
