/*
 * Declares the drawer together with the GL objects that it reuses from one drawing to the next: a
 * vertex array, two buffers and two shader programs.
 */
#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"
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
	struct Program
	{
		explicit Program(bool inIsInWorld);

		GlProgram Shader;
		// Uniform locations, looked up once when the program is built.
		GLint Clip;
		GLint ToPicture;
		GLint Grey;
	};

	void Upload(const CanvasDrawing& inDrawing);
	static void Clip(const CanvasDrawing& inDrawing, const Rect& inClip, const Program& inProgram);

	GlVertexArray m_Array;
	GlBuffer m_VertexBuffer;
	GlBuffer m_IndexBuffer;
	// Both programs are null until the first Upload creates them.
	std::unique_ptr<Program> m_ScreenProgram;
	std::unique_ptr<Program> m_WorldProgram;
};

} // namespace engine
