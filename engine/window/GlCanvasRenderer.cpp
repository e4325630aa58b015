#include "engine/window/GlCanvasRenderer.h"

#include "engine/render/CanvasGeometry.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Material.h"
#include "engine/render/ShaderTable.h"
#include "engine/window/ShaderSource.h"
#include "engine/window/TextureCache.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <utility>

namespace engine
{

namespace
{

const PropertyId GREY("_Grey");

void SetScissor(const Rect& inClip)
{
	// A pixel is inside the clip rectangle if its centre is.
	const auto edge = [](float inPlace) { return static_cast<GLint>(std::lround(std::clamp(inPlace, 0.0f, 1e5f))); };
	const GLint left = edge(inClip.X);
	const GLint bottom = edge(inClip.Y);
	glScissor(left, bottom, std::max(edge(inClip.Right()) - left, 0), std::max(edge(inClip.Top()) - bottom, 0));
}

} // namespace

GlCanvasRenderer::Program::Program(bool inHasTexture, bool inIsClipped)
    : Text(ShaderSource::CANVAS_VERTEX, ShaderSource::CANVAS_FRAGMENT,
           std::string(inHasTexture ? "#define TEXTURED\n" : "") + (inIsClipped ? "#define CLIPPED\n" : "")),
      Clip(Text.Uniform("u_Clip")), ToPicture(Text.Uniform("u_ToPicture")), Grey(Text.Uniform("u_Grey"))
{
}

const GlCanvasRenderer::Program& GlCanvasRenderer::Find(bool inHasTexture, bool inIsClipped)
{
	std::unique_ptr<Program>& program = m_Programs[(inHasTexture ? 1u : 0u) + (inIsClipped ? 2u : 0u)];
	if (program == nullptr)
	{
		program = std::make_unique<Program>(inHasTexture, inIsClipped);
	}
	return *program;
}

void GlCanvasRenderer::Upload(const CanvasGeometry& inGeometry)
{
	glBindVertexArray(m_Array.Name());
	m_VertexBuffer.Fill(GL_ARRAY_BUFFER, inGeometry.Vertices);
	if (inGeometry.IsInWorld)
	{
		m_PlaceBuffer.Fill(GL_ARRAY_BUFFER, inGeometry.WorldPositions);
		glVertexAttribPointer(3, 3, GL_FLOAT, GL_FALSE, sizeof(Vector3), nullptr);
		glBindBuffer(GL_ARRAY_BUFFER, m_VertexBuffer.Name());
	}
	inGeometry.IsInWorld ? glEnableVertexAttribArray(3) : glDisableVertexAttribArray(3);
	m_IndexBuffer.Fill(GL_ELEMENT_ARRAY_BUFFER, inGeometry.Indices);
	if (!std::exchange(m_IsDescribed, true))
	{
		const auto at = [](std::size_t inOffset) { return reinterpret_cast<const void*>(inOffset); };
		const GLsizei size = sizeof(CanvasVertex);
		glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(CanvasVertex, Position)));
		glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(CanvasVertex, Uv)));
		glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, at(offsetof(CanvasVertex, Color)));
		for (const GLuint place : {0u, 1u, 2u})
		{
			glEnableVertexAttribArray(place);
		}
	}
}

void GlCanvasRenderer::Draw(const CanvasGeometry& inGeometry, const Matrix4& inToPicture, DrawStatistics& ioStatistics)
{
	if (inGeometry.Indices.empty())
	{
		return;
	}
	Upload(inGeometry);
	glDisable(GL_CULL_FACE);
	glEnable(GL_BLEND);
	// On the screen, the scissor test clips for free. In the world the rectangles may be rotated, so that the shader
	// has to clip.
	const bool isClipped = inGeometry.IsInWorld;
	isClipped ? glDisable(GL_SCISSOR_TEST) : glEnable(GL_SCISSOR_TEST);
	for (const CanvasGeometry::Batch& batch : inGeometry.Batches)
	{
		const Program& program = Find(batch.Texture != nullptr, isClipped);
		program.Text.Use();
		glUniformMatrix4fv(program.ToPicture, 1, GL_FALSE, inToPicture.M.data());
		if (isClipped)
		{
			glUniform4f(program.Clip, batch.Clip.X, batch.Clip.Y, batch.Clip.Right(), batch.Clip.Top());
		}
		else
		{
			SetScissor(batch.Clip);
		}
		if (batch.Texture != nullptr)
		{
			TextureCache::Bind(MAIN_TEXTURE_UNIT, batch.Texture.get());
			glUniform1f(program.Grey, batch.Material != nullptr ? batch.Material->GetFloat(GREY) : 0.0f);
		}
		const bool isAdditive =
		    batch.Material != nullptr && ShaderTable::Find(batch.Material->Shader()).Blend == ShaderBlend::Additive;
		glBlendFuncSeparate(GL_SRC_ALPHA, isAdditive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
		glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.IndexCount), GL_UNSIGNED_INT,
		               reinterpret_cast<const void*>(batch.FirstIndex * sizeof(std::uint32_t)));
		++ioStatistics.DrawCalls;
		ioStatistics.Triangles += static_cast<int>(batch.IndexCount / 3);
	}
	glDisable(GL_SCISSOR_TEST);
}

} // namespace engine
