#pragma once

#include "engine/render/Renderer.h"

#include <deque>

namespace engine
{

// Draws a trail behind its moving object, as a strip that faces the camera. The path is only recorded while something
// renders, but also out of view.
class TrailRenderer final : public Renderer
{
public:
	struct Point
	{
		Vector3 Position;
		double Time = 0.0;
	};

	void HandleEnabled() override;
	void HandleDisabled() override;
	engine::Bounds Bounds() const override;

	// Lifetime of a point of the trail, in seconds.
	float Length() const { return m_Length; }
	void SetLength(float inSeconds) { m_Length = inSeconds; }
	// Width and colour at the object, and at the end of the trail.
	float StartWidth() const { return m_StartWidth; }
	void SetStartWidth(float inWidth) { m_StartWidth = inWidth; }
	float EndWidth() const { return m_EndWidth; }
	void SetEndWidth(float inWidth) { m_EndWidth = inWidth; }
	const Color& StartColor() const { return m_StartColor; }
	const Color& EndColor() const { return m_EndColor; }
	void SetColor(const Color& inStart, const Color& inEnd);

	void Clear() { m_Points.clear(); }
	// Starts a new trail there, and continues it to the object.
	void BeginAt(const Vector3& inPoint);

	// The newest point comes last.
	const std::deque<Point>& Points() const { return m_Points; }
	// For the device, once per frame: adds the current positions of all trails, and removes what has expired.
	static void FollowAll();

	static void Describe(TypeDescription& outType);

private:
	void Follow();

	float m_Length = 1.0f;
	float m_StartWidth = 0.1f;
	float m_EndWidth = 0.0f;
	float m_SmallestStep = 0.1f;
	Color m_StartColor;
	Color m_EndColor{1.0f, 1.0f, 1.0f, 0.0f};
	std::deque<Point> m_Points;
};

} // namespace engine
