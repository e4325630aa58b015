/*
 * Streams one drawing's vertices and indices to the GPU and issues one draw call per batch. Draw
 * is the entry: it uploads, picks the program for the screen or the world, then sets blending,
 * greying, clipping and texture for each batch in order. Both programs share one vertex array,
 * whose attribute layout is recorded on the first upload.
 */
#include "engine/window/CanvasDrawer.h"

#include "engine/render/CanvasDrawing.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Material.h"
#include "engine/render/ShaderTable.h"
#include "engine/window/ShaderText.h"
#include "engine/window/TextureStore.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

namespace engine
{

namespace
{
const PropertyId GREY("_Grey");
} // namespace

// Shader has to stay the first member: the uniform lookups in this list use it, and members are
// initialised in the order of their declaration.
CanvasDrawer::Program::Program(bool inIsInWorld)
    : Shader(ShaderText::CANVAS_VERTEX, ShaderText::CANVAS_FRAGMENT, inIsInWorld ? "#define IN_WORLD\n" : ""),
      Clip(Shader.Uniform("u_Clip")), ToPicture(Shader.Uniform("u_ToPicture")), Grey(Shader.Uniform("u_Grey"))
{
}

void CanvasDrawer::Upload(const CanvasDrawing& inDrawing)
{
	// Missing programs also tell that the vertex array has no attribute layout yet.
	const bool isNew = m_ScreenProgram == nullptr;
	if (isNew)
	{
		m_ScreenProgram = std::make_unique<Program>(false);
		m_WorldProgram = std::make_unique<Program>(true);
	}
	glBindVertexArray(m_Array.Name());
	glBindBuffer(GL_ARRAY_BUFFER, m_VertexBuffer.Name());
	glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(inDrawing.Vertices.size() * sizeof(CanvasVertex)),
	             inDrawing.Vertices.data(), GL_STREAM_DRAW);
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_IndexBuffer.Name());
	glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(inDrawing.Indices.size() * sizeof(std::uint32_t)),
	             inDrawing.Indices.data(), GL_STREAM_DRAW);
	// The vertex array remembers these pointers along with the vertex buffer. Later uploads refill
	// the same buffer, so that the layout stays valid.
	if (isNew)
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

void CanvasDrawer::Clip(const CanvasDrawing& inDrawing, const Rect& inClip, const Program& inProgram)
{
	if (inDrawing.IsInWorld)
	{
		// A scissor rectangle can only follow the window's axes, so that in the world the shader
		// gets the edges instead.
		glUniform4f(inProgram.Clip, inClip.X, inClip.Y, inClip.Right(), inClip.Top());
		return;
	}
	// On the screen the edges are the picture's own, and the card cuts there for nothing.
	if (inClip == CanvasDrawing::Batch().Clip)
	{
		glDisable(GL_SCISSOR_TEST);
		return;
	}
	// Rounds the edges instead of the size, so that adjoining rectangles share an edge: 10.4 to
	// 20.6 becomes 10 to 21, a width of 11. An inverted rectangle gets size 0, because glScissor
	// rejects negative sizes.
	const auto left = static_cast<GLint>(std::lround(inClip.X));
	const auto bottom = static_cast<GLint>(std::lround(inClip.Y));
	glEnable(GL_SCISSOR_TEST);
	glScissor(left, bottom, std::max(static_cast<GLint>(std::lround(inClip.Right())) - left, 0),
	          std::max(static_cast<GLint>(std::lround(inClip.Top())) - bottom, 0));
}

void CanvasDrawer::Draw(const CanvasDrawing& inDrawing, const Matrix4& inToPicture, DrawStatistics& ioStatistics)
{
	if (inDrawing.Indices.empty())
	{
		return;
	}
	Upload(inDrawing);
	// Upload has to come first, because it creates the programs on the first call.
	const Program& program = inDrawing.IsInWorld ? *m_WorldProgram : *m_ScreenProgram;
	program.Shader.Use();
	glUniformMatrix4fv(program.ToPicture, 1, GL_FALSE, inToPicture.M.data());
	glDisable(GL_CULL_FACE);
	glEnable(GL_BLEND);
	for (const CanvasDrawing::Batch& batch : inDrawing.Batches)
	{
		const bool isAdditive =
		    batch.Material != nullptr && ShaderTable::Find(batch.Material->Shader()).Blend == ShaderBlend::Additive;
		// The last two factors keep the framebuffer's alpha as it is.
		glBlendFuncSeparate(GL_SRC_ALPHA, isAdditive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
		glUniform1f(program.Grey, batch.Material != nullptr ? batch.Material->GetFloat(GREY) : 0.0f);
		Clip(inDrawing, batch.Clip, program);
		TextureStore::Bind(MAIN_TEXTURE_UNIT, batch.Texture.get());
		glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.IndexCount), GL_UNSIGNED_INT,
		               reinterpret_cast<const void*>(batch.FirstIndex * sizeof(std::uint32_t)));
		++ioStatistics.DrawCalls;
		ioStatistics.Triangles += static_cast<int>(batch.IndexCount / 3);
	}
	if (!inDrawing.IsInWorld)
	{
		// The last batch may have left the scissor test on, which would cut whatever is drawn
		// next.
		glDisable(GL_SCISSOR_TEST);
	}
}

} // namespace engine
