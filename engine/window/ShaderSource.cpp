#include "engine/window/ShaderSource.h"

namespace engine
{

const std::string_view ShaderSource::BILLBOARD_VERTEX = R"(
layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec2 a_Uv;
layout(location = 2) in vec4 a_Color;
layout(location = 3) in float a_Glow;
layout(location = 4) in float a_Dissolved;
layout(location = 5) in float a_Floor;
layout(location = 6) in float a_Size;
out vec2 v_Uv;
out vec4 v_Color;
out float v_Glow;
out float v_Dissolved;
out float v_Height;
out float v_Size;
out float v_Depth;

void main()
{
	gl_Position = u_ViewProjection * vec4(a_Position, 1.0);
	v_Uv = a_Uv;
	v_Color = a_Color;
	v_Glow = a_Glow;
	v_Height = a_Position.y - a_Floor;
	v_Size = a_Size;
	v_Depth = gl_Position.w;
	// Dissolving particles disappear close to the camera, where they would block the view: large ones within 0.8 m, the
	// blood and dust of a knife's hit much later.
	v_Dissolved = a_Dissolved < 0.0 ? -1.0 : max(a_Dissolved, 2.0 - v_Depth / min(a_Size * 0.5, 0.8));
}
)";

const std::string_view ShaderSource::BILLBOARD_FRAGMENT = R"(
in vec2 v_Uv;
in vec4 v_Color;
in float v_Glow;
in float v_Dissolved;
in float v_Height;
in float v_Size;
in float v_Depth;
uniform sampler2D u_MainTexture;
uniform highp sampler2D u_SecondTexture; // depth of the opaque objects
uniform vec4 u_Extra[4]; // 0: factor and offset from depth to 1 / distance; 0 without a depth texture
out vec4 o_Color;

void main()
{
	vec4 color = texture(u_MainTexture, v_Uv);
	if (v_Dissolved >= 0.0)
	{
		// Distance to the ground or to the surface behind the particle, which would cut it off in a line. The latter is
		// relative to its size, because small dust floats close to a wall.
		float space = v_Height;
		if (u_Extra[0].y != 0.0)
		{
			float nearness = texelFetch(u_SecondTexture, ivec2(gl_FragCoord.xy), 0).r * u_Extra[0].x + u_Extra[0].y;
			space = min(space, (1.0 / nearness - v_Depth) * 4.5 / v_Size);
		}
		float eaten = max(v_Dissolved, 0.9 - space * 2.2);
		// The edge gets narrower towards the end: what is left then has almost the same alpha everywhere, and would blur.
		color.a = smoothstep(eaten, eaten + max(0.08 * (1.0 - eaten), 0.006), color.a);
		// The centre of a flash never dissolves, so it fades out towards the ground, which would cut it off.
		color.a *= clamp(space * 3.0, 0.0, 1.0);
	}
	else
	{
		// Other particles fade out close to the camera.
		color.a *= clamp((v_Depth - 0.35) * 1.6, 0.0, 1.0);
	}
	color *= v_Color;
	float fog = clamp((v_Depth - u_Fog.x) * u_Fog.y, 0.0, 1.0);
#ifdef ADDITIVE
	o_Color = vec4(color.rgb * (color.a * (1.0 - fog)), color.a * v_Glow);
#else
	o_Color = vec4(Graded(mix(color.rgb, sqrt(u_FogColor.rgb), fog)), color.a);
#endif
}
)";

const std::string_view ShaderSource::FULLSCREEN_VERTEX = R"(
out vec2 v_Uv;

void main()
{
	v_Uv = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
	gl_Position = vec4(v_Uv * 2.0 - 1.0, 1.0, 1.0);
}
)";

const std::string_view ShaderSource::COPY_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
out vec4 o_Color;

void main()
{
	o_Color = vec4(texture(u_MainTexture, v_Uv).rgb, 1.0);
}
)";

const std::string_view ShaderSource::SKY_VERTEX = R"(
uniform mat4 u_ScreenToWorld;
out vec3 v_Color;
out vec3 v_Direction;

// A grid of SKY_COLUMNS x SKY_ROWS quads that covers the image.
void main()
{
	int field = gl_VertexID / 6;
	int corner = gl_VertexID % 6;
	vec2 place = vec2(field % SKY_COLUMNS, field / SKY_COLUMNS);
	place += vec2(corner == 1 || corner == 2 || corner == 4, corner == 2 || corner == 4 || corner == 5);
	place = place / vec2(SKY_COLUMNS, SKY_ROWS) * 2.0 - 1.0;
	gl_Position = vec4(place, 1.0, 1.0);
	vec4 far = u_ScreenToWorld * gl_Position;
	v_Direction = far.xyz / far.w - u_Eye.xyz;
	vec3 direction = normalize(v_Direction);
	float up = direction.y;
	vec3 color = mix(u_FogColor.rgb, u_SkyTop.rgb, 1.0 - pow(1.0 - clamp(up, 0.0, 1.0), 3.0));
	color = mix(color, u_SkyBottom.rgb, clamp(-up * 6.0, 0.0, 1.0));
	float sun = max(dot(direction, u_SunDirection.xyz), 0.0);
	v_Color = Graded(sqrt(color + u_SunColor.rgb * (pow(sun, 16.0) * 0.12 + pow(sun, 120.0) * 0.16)));
}
)";

// The sun's disc, 5 degrees wide, is smaller than the quads of the grid.
const std::string_view ShaderSource::SKY_FRAGMENT = R"(
in vec3 v_Color;
in vec3 v_Direction;
out vec4 o_Color;

void main()
{
	float sun = smoothstep(0.9988, 0.9992, dot(normalize(v_Direction), u_SunDirection.xyz));
	o_Color = vec4(max(v_Color, Graded(sqrt(min(u_SunColor.rgb * 2.0, 1.0))) * sun), 0.0);
}
)";

// Looks for surfaces above the plane of the pixel. On a plane, the reciprocal of the distance is linear in the image,
// as the depth buffer is. The samples differ within each field of 4 x 4 pixels, over which the next shader averages.
const std::string_view ShaderSource::OCCLUSION_FRAGMENT = R"(
uniform highp sampler2D u_MainTexture; // depth
uniform vec4 u_Extra[4]; // 0: factor and offset from depth to 1 / distance, size of 1 m at a distance of 1 m
out vec4 o_Color; // light that remains

const float REACH = 0.8; // metres
const float STRENGTH = 2.0;
const int SAMPLES = 8;
const float HELD_DEPTH = 0.08; // the weapon in hand is in front of it

float ReadNearness(vec2 inUv)
{
	return textureLod(u_MainTexture, inUv, 0.0).r * u_Extra[0].x + u_Extra[0].y;
}

// At edges, the smaller slope belongs to the surface.
float FindSlope(float inMiddle, vec2 inUv, vec2 inStep)
{
	float before = inMiddle - ReadNearness(inUv - inStep);
	float after = ReadNearness(inUv + inStep) - inMiddle;
	return abs(before) < abs(after) ? before : after;
}

void main()
{
	vec2 texel = 1.0 / vec2(textureSize(u_MainTexture, 0));
	vec2 uv = (gl_FragCoord.xy * 2.0 - 0.5) * texel; // the centre of a pixel
	float nearness = ReadNearness(uv);
	vec2 slope = vec2(FindSlope(nearness, uv, vec2(texel.x, 0.0)), FindSlope(nearness, uv, vec2(0.0, texel.y)));
	float away = 1.0 / nearness;
	float toMetres = away * away;
	vec2 metre = nearness * u_Extra[0].zw / texel; // in texels
	vec2 steepness = slope * metre * toMetres;
	float facing = inversesqrt(1.0 + dot(steepness, steepness));
	float reach = min(REACH, away * 0.3);
	vec2 field = vec2(ivec2(gl_FragCoord.xy) & 3) * 0.25;
	vec2 direction = vec2(cos(field.x * 0.7854), sin(field.x * 0.7854));
	float hidden = 0.0;
	for (int i = 0; i < SAMPLES; ++i)
	{
		direction = mat2(-0.7071, 0.7071, -0.7071, -0.7071) * direction; // by 135 degrees
		// In a field, each direction has near and far samples. Otherwise, edges have steps and shade only one side.
		float ring = float((i + int(field.y * 8.0)) % SAMPLES);
		float along = reach * (ring + 0.125 + field.x) / float(SAMPLES);
		vec2 way = floor(direction * metre * along + 0.5);
		float nearer = ReadNearness(uv + way * texel) - nearness;
		float height = (nearer - dot(slope, way)) * toMetres * facing;
		float squared = along * along + nearer * nearer * toMetres * toMetres;
		float weight = max(1.0 - squared / (reach * reach), 0.0);
		hidden += weight * weight * max(height - 0.01 - 0.003 * away, 0.0) / (squared + 0.01);
	}
	bool isHeld = textureLod(u_MainTexture, uv, 0.0).r < HELD_DEPTH;
	o_Color = vec4(isHeld ? 1.0 : max(1.0 - hidden * reach * STRENGTH / float(SAMPLES), 0.0));
}
)";

const std::string_view ShaderSource::SMOOTH_OCCLUSION_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
out vec4 o_Color;

const vec3 DARKEST = vec3(0.34, 0.28, 0.32);

void main()
{
	// A 4 x 4 box filter twice: a tent with the weights 1 2 3 4 3 2 1, read in pairs of texels.
	const vec4 PLACES = vec4(-2.3333, -0.4286, 1.4, 3.0);
	const vec4 WEIGHTS = vec4(3.0, 7.0, 5.0, 1.0) / 16.0;
	vec2 texel = 1.0 / vec2(textureSize(u_MainTexture, 0));
	float light = 0.0;
	for (int y = 0; y < 4; ++y)
	{
		for (int x = 0; x < 4; ++x)
		{
			light += texture(u_MainTexture, v_Uv + vec2(PLACES[x], PLACES[y]) * texel).r * WEIGHTS[x] * WEIGHTS[y];
		}
	}
	o_Color = vec4(mix(DARKEST, vec3(1.0), light), 1.0);
}
)";

const std::string_view ShaderSource::BRIGHT_PASS_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
uniform vec4 u_Extra[4]; // 0: threshold
out vec4 o_Color;

void main()
{
	vec4 color = texture(u_MainTexture, v_Uv);
	float bright = max(color.r, max(color.g, color.b));
	float glow = max(color.a, clamp((bright - u_Extra[0].x) / (1.001 - u_Extra[0].x), 0.0, 1.0) * 0.5);
	o_Color = vec4(color.rgb * glow, 1.0);
}
)";

const std::string_view ShaderSource::BLUR_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
uniform vec4 u_Extra[4]; // 0: step
out vec4 o_Color;

void main()
{
	vec2 step = u_Extra[0].xy;
	// With bilinear filtering, one sample between two texels reads both.
	vec3 color = texture(u_MainTexture, v_Uv).rgb * 0.227;
	color += (texture(u_MainTexture, v_Uv + step * 1.385).rgb + texture(u_MainTexture, v_Uv - step * 1.385).rgb) * 0.316;
	color += (texture(u_MainTexture, v_Uv + step * 3.231).rgb + texture(u_MainTexture, v_Uv - step * 3.231).rgb) * 0.070;
	o_Color = vec4(color, 1.0);
}
)";

const std::string_view ShaderSource::GRADE_FRAGMENT = R"(
in vec2 v_Uv;
uniform sampler2D u_MainTexture;
uniform sampler2D u_SecondTexture; // bloom
uniform vec4 u_Extra[4]; // 0: exposure, contrast, saturation, bloom; 1: tint, vignette
out vec4 o_Color;

void main()
{
	vec3 scene = texture(u_MainTexture, v_Uv).rgb;
	// Screen blending: adding the bloom would clip sunlit surfaces.
	vec3 color = scene + texture(u_SecondTexture, v_Uv).rgb * u_Extra[0].w * (1.0 - scene);
	color *= u_Extra[0].x * u_Extra[1].rgb;
	color = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, u_Extra[0].z);
	color = mix(vec3(0.5), color, u_Extra[0].y);
	// Scale all channels instead of clipping each, which would shift the hue: orange would turn yellow.
	color /= max(max(color.r, max(color.g, color.b)), 1.0);
	// The vignette leaves out white light: it would turn the sun and lamps grey.
	float vignette = u_Extra[1].w * (1.0 - smoothstep(0.9, 1.0, min(scene.r, min(scene.g, scene.b))));
	vec2 corner = v_Uv - 0.5;
	o_Color = vec4(color * (1.0 - vignette * dot(corner, corner) * 2.0), 1.0);
}
)";

const std::string_view ShaderSource::CANVAS_VERTEX = R"(
layout(location = 0) in vec2 a_Position;
layout(location = 1) in vec2 a_Uv;
layout(location = 2) in vec4 a_Color;
uniform mat4 u_ToPicture;
out vec2 v_Uv;
out vec4 v_Color;
#ifdef CLIPPED
layout(location = 3) in vec3 a_World;
out vec2 v_Place;
#endif

void main()
{
	v_Uv = a_Uv;
	v_Color = a_Color;
#ifdef CLIPPED
	gl_Position = u_ToPicture * vec4(a_World, 1.0);
	v_Place = a_Position;
#else
	gl_Position = u_ToPicture * vec4(a_Position, 0.0, 1.0);
#endif
}
)";

const std::string_view ShaderSource::CANVAS_FRAGMENT = R"(
in vec2 v_Uv;
in vec4 v_Color;
#ifdef CLIPPED
in vec2 v_Place;
uniform vec4 u_Clip; // left, bottom, right, top
#endif
#ifdef TEXTURED
uniform sampler2D u_MainTexture;
uniform float u_Grey; // 1: greyscale
#endif
out vec4 o_Color;

#if defined(TEXTURED) && defined(CLIPPED)
// Averages what one pixel covers. The pages of fonts have no mipmaps, and distant signs would turn into noise.
vec4 ReadMinified()
{
	const float MAX_SAMPLES = 8.0; // along each side of the pixel
	vec2 right = dFdx(v_Uv);
	vec2 up = dFdy(v_Uv);
	vec2 texels = (abs(right) + abs(up)) * vec2(textureSize(u_MainTexture, 0));
	// One sample reads two by two texels.
	float count = clamp(ceil(max(texels.x, texels.y) * 0.5), 1.0, MAX_SAMPLES);
	vec4 sum = vec4(0.0);
	for (float y = 0.5; y < count; y += 1.0)
	{
		for (float x = 0.5; x < count; x += 1.0)
		{
			sum += textureLod(u_MainTexture, v_Uv + right * (x / count - 0.5) + up * (y / count - 0.5), 0.0);
		}
	}
	return sum / (count * count);
}
#endif

void main()
{
	o_Color = v_Color;
#ifdef CLIPPED
	if (any(lessThan(v_Place, u_Clip.xy)) || any(greaterThan(v_Place, u_Clip.zw)))
	{
		discard;
	}
#endif
#ifdef TEXTURED
#ifdef CLIPPED
	o_Color *= ReadMinified();
#else
	o_Color *= texture(u_MainTexture, v_Uv);
#endif
	o_Color.rgb = mix(o_Color.rgb, vec3(dot(o_Color.rgb, vec3(0.3, 0.59, 0.11))), u_Grey);
#endif
}
)";

} // namespace engine
