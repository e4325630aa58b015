#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/window/GlObject.h"
#include "engine/window/GlProgram.h"

#include <memory>

namespace engine
{

struct CanvasDrawing;
struct DrawStatistics;

// Draws the flat triangles of screens, over everything or into the world.
class CanvasDrawer
{
public:
	void Draw(const CanvasDrawing& inDrawing, const Matrix4& inToPicture, DrawStatistics& ioStatistics);

private:
	void Upload(const CanvasDrawing& inDrawing);

	GlVertexArray m_Array;
	GlBuffer m_VertexBuffer;
	GlBuffer m_IndexBuffer;
	std::unique_ptr<GlProgram> m_Program;
	GLint m_Clip = -1;
	GLint m_ToPicture = -1;
};

} // namespace engine
