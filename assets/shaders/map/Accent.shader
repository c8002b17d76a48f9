// The part of a map model that shines. Each of its three colours is drawn by itself, and can be out of place.
#pragma queue Transparent
#include "Common"
#pragma rigidUnless
#pragma default _Color #ffa43a
#pragma default _MapAlpha 1
#pragma default _RedDisplacement 0 0 0 0
#pragma default _GreenDisplacement 0 0 0 0
#pragma default _BlueDisplacement 0 0 0 0

uniform vec4 _Color;
uniform float _MapAlpha;
// In x and y, where 1 is half the picture.
uniform vec4 _RedDisplacement;
uniform vec4 _GreenDisplacement;
uniform vec4 _BlueDisplacement;
varying vec3 v_color;

#ifdef VERTEX
void Shine(vec4 displacement, vec3 channel) {
    vec3 position = WorldPosition(), normal = WorldNormal();
    float edge = 1.0 - clamp(dot(normal, normalize(u_eye - position)), 0.0, 1.0);
    float light = 0.55 + 0.35 * max(normal.y, 0.0) + 0.5 * edge * edge;
    v_color = _Color.rgb * channel * (light * _MapAlpha * _MapAlpha);
    gl_Position = u_worldToClip * vec4(position, 1.0);
    gl_Position.xy += displacement.xy * gl_Position.w;
}
#endif

// First its depth, so that its far sides do not shine through.
#pragma colorWrite None
#pragma vertex
void main() { gl_Position = u_worldToClip * vec4(WorldPosition(), 1.0); }
#pragma fragment
void main() { o_color = vec4(0.0); }

#pragma pass
#pragma colorWrite All
#pragma depthWrite false
#pragma blend Add
#pragma vertex
void main() { Shine(_RedDisplacement, vec3(1.0, 0.0, 0.0)); }
#pragma fragment
void main() { o_color = vec4(v_color, 0.0); }

#pragma pass
#pragma vertex
void main() { Shine(_GreenDisplacement, vec3(0.0, 1.0, 0.0)); }

#pragma pass
#pragma vertex
void main() { Shine(_BlueDisplacement, vec3(0.0, 0.0, 1.0)); }
