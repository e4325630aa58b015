#pragma once

#include "engine/window/DrawList.h"

#include <array>

namespace engine
{

class Camera;
class Light;
struct DrawStatistics;

// Shadow map of the sun, for the area in front of the player's camera. Texel snapping keeps the shadows from
// shimmering.
class ShadowMap
{
public:
	// Call it once per frame, for the main view.
	void Draw(const Camera& inCamera, const Light* inSun, DrawStatistics& ioStatistics);
	bool IsReady() const { return m_IsReady; }
	// For the shaders: from world space to the shadow map.
	const Matrix4& WorldToShadow() const { return m_Maps[m_Shown].WorldToShadow; }
	void Bind() const;

private:
	struct Map
	{
		GlTexture Depth;
		GlTexture Copy; // what shaders sample if NeedsCopies()
		GlFramebuffer Framebuffer;
		Matrix4 WorldToShadow;
		Vector3 Middle;
		float Reach = 0.0f;
		int Size = 0;
		bool IsSmooth = false;

		void Resize(int inSize, bool inIsSmooth);
		void Finish() const;
		void PointAt(const Vector3& inMiddle, float inReach, const Quaternion& inRotation);
	};

	// Draws the renderers of one slice: those with InstanceId() % inSlices == inSlice.
	void DrawSlice(const Map& inMap, int inSlice, int inSlices, DrawStatistics& ioStatistics);
	void Gather(const Map& inMap, int inSlice, int inSlices);

	bool m_IsReady = false;
	// Double-buffered if rendering takes several frames; otherwise only one is used.
	std::array<Map, 2> m_Maps;
	std::size_t m_Shown = 0;
	int m_NextSlice = 0;
	int m_Rest = 0; // frames until slow shadows are updated again
	DrawList m_List;
	StreamBuffer m_ViewBuffer;
};

} // namespace engine
