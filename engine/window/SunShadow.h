#pragma once

#include "engine/window/DrawList.h"

namespace engine
{

class Camera;
class Light;
struct DrawStatistics;

// The picture of what the sun reaches first, around the place where the player looks.
class SunShadow
{
public:
	// Once a frame, for the main view.
	void Draw(const Camera& inCamera, const Light* inSun, DrawStatistics& ioStatistics);
	bool IsReady() const { return m_IsReady; }
	// What the programs need to look into it.
	const Matrix4& WorldToShadow() const { return m_WorldToShadow; }
	void Bind() const;

private:
	void Resize(int inSize);
	void PointAt(const Camera& inCamera, const Light& inSun, int inSize);
	void Gather();

	bool m_IsReady = false;
	int m_Size = 0;
	Matrix4 m_WorldToShadow;
	DrawList m_List;
	GlTexture m_Depth;
	GlFramebuffer m_Framebuffer;
	GlBuffer m_ViewBuffer;
};

} // namespace engine
