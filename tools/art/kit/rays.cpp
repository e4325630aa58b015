// Ray tracing of quads with Embree, for the light baker and the previews. Compiled and called by rays.py.
#include <embree3/rtcore.h>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace
{

struct Vector
{
	float X, Y, Z;
};

Vector operator+(Vector inA, Vector inB)
{
	return {inA.X + inB.X, inA.Y + inB.Y, inA.Z + inB.Z};
}
Vector operator*(Vector inA, float inFactor)
{
	return {inA.X * inFactor, inA.Y * inFactor, inA.Z * inFactor};
}
float Dot(Vector inA, Vector inB)
{
	return inA.X * inB.X + inA.Y * inB.Y + inA.Z * inB.Z;
}
Vector Cross(Vector inA, Vector inB)
{
	return {inA.Y * inB.Z - inA.Z * inB.Y, inA.Z * inB.X - inA.X * inB.Z, inA.X * inB.Y - inA.Y * inB.X};
}
Vector Unit(Vector inA)
{
	return inA * (1.0f / std::sqrt(Dot(inA, inA)));
}
Vector Mix(Vector inA, Vector inB, float inShare)
{
	return inA * (1.0f - inShare) + inB * inShare;
}

constexpr float GOLDEN_ANGLE = 2.399963f;
constexpr int BURIED_AFTER = 16; // stops early if the first rays all hit back faces

} // namespace

// The samples of a quad's reflected light: index of the first one, columns and rows.
struct Patch
{
	int First, Columns, Rows;
};

struct Room
{
	RTCDevice Device = rtcNewDevice(nullptr);
	RTCScene Scene = rtcNewScene(Device);
	const Patch* Patches = nullptr;
	const Vector* Light = nullptr;
	Vector Sky[3] = {{1, 1, 1}, {1, 1, 1}, {1, 1, 1}}; // zenith, horizon, nadir
	float Near = 0;                                    // back faces closer than this are ignored

	static bool IsBack(const RTCRayHit& inRay, Vector inWay)
	{
		return Dot({inRay.hit.Ng_x, inRay.hit.Ng_y, inRay.hit.Ng_z}, inWay) > 0;
	}

	RTCRayHit Cast(Vector inFrom, Vector inWay, float inFar) const
	{
		float begin = 0;
		while (true)
		{
			RTCIntersectContext context;
			rtcInitIntersectContext(&context);
			RTCRayHit ray{{inFrom.X, inFrom.Y, inFrom.Z, begin, inWay.X, inWay.Y, inWay.Z, 0, inFar, ~0u, 0, 0}, {}};
			ray.hit.geomID = RTC_INVALID_GEOMETRY_ID;
			rtcIntersect1(Scene, &context, &ray);
			if (ray.hit.geomID == RTC_INVALID_GEOMETRY_ID || ray.ray.tfar >= Near || !IsBack(ray, inWay))
			{
				return ray;
			}
			begin = ray.ray.tfar + 1e-4f;
		}
	}

	Vector SkyAt(Vector inWay) const
	{
		return Mix(Sky[1], inWay.Y > 0 ? Sky[0] : Sky[2], std::sqrt(std::min(std::abs(inWay.Y), 1.0f)));
	}

	// Radiance from a direction. Back faces are black and reported: a point that sees only back faces is inside
	// something.
	Vector See(Vector inFrom, Vector inWay, float inFar, bool& outIsBack) const
	{
		const RTCRayHit ray = Cast(inFrom, inWay, inFar);
		if (ray.hit.geomID == RTC_INVALID_GEOMETRY_ID)
		{
			return SkyAt(inWay);
		}
		outIsBack = IsBack(ray, inWay);
		if (outIsBack || Light == nullptr)
		{
			return {};
		}
		const Patch& patch = Patches[ray.hit.primID];
		const int column = int(std::clamp(ray.hit.u, 0.0f, 1.0f) * (patch.Columns - 1) + 0.5f);
		const int row = int(std::clamp(ray.hit.v, 0.0f, 1.0f) * (patch.Rows - 1) + 0.5f);
		return Light[patch.First + column + patch.Columns * row];
	}
};

extern "C"
{

	Room* MakeRoom(const Vector* inCorners, int inQuads, float inNear)
	{
		Room* room = new Room;
		room->Near = inNear;
		RTCGeometry quads = rtcNewGeometry(room->Device, RTC_GEOMETRY_TYPE_QUAD);
		void* corners = rtcSetNewGeometryBuffer(quads, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, 12, inQuads * 4);
		std::memcpy(corners, inCorners, inQuads * 48);
		auto* order = static_cast<unsigned*>(
		    rtcSetNewGeometryBuffer(quads, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT4, 16, inQuads));
		for (int i = 0; i < inQuads * 4; ++i)
		{
			order[i] = i;
		}
		rtcCommitGeometry(quads);
		rtcAttachGeometry(room->Scene, quads);
		rtcReleaseGeometry(quads);
		rtcCommitScene(room->Scene);
		return room;
	}

	void FreeRoom(Room* inRoom)
	{
		rtcReleaseScene(inRoom->Scene);
		rtcReleaseDevice(inRoom->Device);
		delete inRoom;
	}

	// Without light (nullptr), all surfaces are black.
	void SetLight(Room* inRoom, const Patch* inPatches, const Vector* inLight)
	{
		inRoom->Patches = inPatches;
		inRoom->Light = inLight;
	}

	void SetSky(Room* inRoom, const Vector* inSky)
	{
		std::copy_n(inSky, 3, inRoom->Sky);
	}

	// Irradiance at each point, by cosine-weighted sampling of the hemisphere, and the fraction of rays that hit back
	// faces. Rotates the sample pattern at each point to avoid banding.
	void Gather(const Room* inRoom, const Vector* inPoints, const Vector* inNormals, int inCount, int inRays,
	            float inFar, Vector* outLight, float* outBacks)
	{
#pragma omp parallel for schedule(dynamic, 256)
		for (int i = 0; i < inCount; ++i)
		{
			const Vector normal = inNormals[i];
			const Vector side = Unit(Cross(normal, std::abs(normal.Y) < 0.9f ? Vector{0, 1, 0} : Vector{1, 0, 0}));
			const Vector other = Cross(normal, side);
			const float turn = static_cast<float>((i * 2654435761u) >> 8) / 16777216.0f * 6.2832f;
			Vector sum{};
			int backs = 0;
			for (int ray = 0; ray < inRays; ++ray)
			{
				const float share = (ray + 0.5f) / inRays;
				const float radius = std::sqrt(share);
				const float angle = ray * GOLDEN_ANGLE + turn;
				const Vector way = side * (radius * std::cos(angle)) + other * (radius * std::sin(angle)) +
				                   normal * std::sqrt(1.0f - share);
				bool isBack = false;
				sum = sum + inRoom->See(inPoints[i], way, inFar, isBack);
				backs += isBack;
				if (ray == BURIED_AFTER - 1 && backs == BURIED_AFTER)
				{
					backs = inRays;
					break;
				}
			}
			outLight[i] = sum * (1.0f / inRays);
			outBacks[i] = static_cast<float>(backs) / inRays;
		}
	}

	// Radiance at each point from the given direction.
	void Look(const Room* inRoom, const Vector* inPoints, const Vector* inWays, int inCount, Vector* outSeen)
	{
#pragma omp parallel for schedule(dynamic, 256)
		for (int i = 0; i < inCount; ++i)
		{
			bool isBack = false;
			outSeen[i] = inRoom->See(inPoints[i], inWays[i], 1e9f, isBack);
		}
	}

	// Visibility: 1 if nothing is hit within inFar, else 0.
	void IsFree(const Room* inRoom, const Vector* inPoints, const Vector* inWays, const float* inFar, int inCount,
	            float* outFree)
	{
#pragma omp parallel for schedule(dynamic, 256)
		for (int i = 0; i < inCount; ++i)
		{
			outFree[i] =
			    inRoom->Cast(inPoints[i], inWays[i], inFar[i]).hit.geomID == RTC_INVALID_GEOMETRY_ID ? 1.0f : 0.0f;
		}
	}

	// The first quad on each ray or -1, with the hit position (u, v) and the distance.
	void Hit(const Room* inRoom, const Vector* inPoints, const Vector* inWays, int inCount, int* outQuads,
	         Vector* outPlaces)
	{
#pragma omp parallel for schedule(dynamic, 256)
		for (int i = 0; i < inCount; ++i)
		{
			const RTCRayHit ray = inRoom->Cast(inPoints[i], inWays[i], 1e9f);
			outQuads[i] = ray.hit.geomID == RTC_INVALID_GEOMETRY_ID ? -1 : static_cast<int>(ray.hit.primID);
			outPlaces[i] = {ray.hit.u, ray.hit.v, ray.ray.tfar};
		}
	}

} // extern "C"
