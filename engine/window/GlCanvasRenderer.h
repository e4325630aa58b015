#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"
#include "engine/window/GlObject.h"
#include "engine/window/GlProgram.h"
#include "engine/window/StreamBuffer.h"

#include <array>
#include <memory>

namespace engine
{

struct CanvasGeometry;
struct DrawStatistics;

// Draws 2D canvases, on the screen or in the world.
class GlCanvasRenderer
{
public:
	void Draw(const CanvasGeometry& inGeometry, const Matrix4& inToPicture, DrawStatistics& ioStatistics);

private:
	struct Program
	{
		Program(bool inHasTexture, bool inIsClipped);

		GlProgram Text;
		GLint Clip;
		GLint ToPicture;
		GLint Grey;
	};

	void Upload(const CanvasGeometry& inGeometry);
	const Program& Find(bool inHasTexture, bool inIsClipped);

	GlVertexArray m_Array;
	StreamBuffer m_VertexBuffer;
	StreamBuffer m_PlaceBuffer; // positions of canvases in the world
	StreamBuffer m_IndexBuffer;
	bool m_IsDescribed = false;
	std::array<std::unique_ptr<Program>, 4> m_Programs;
};

} // namespace engine
