// A band of light along its object's z, as wide as its y, that turns its face to the eye. For "combat/Shots#Ribbon".
#include "Common"
#pragma queue Transparent
#pragma blend Additive
#pragma depthWrite false
#pragma default _Color #ffffff
#pragma default _Control 1 20 20 1

uniform vec4 _Color;
uniform vec4 _Control;  // repeats along it; twice its length, as y and as z; its brightness
varying vec3 v_ribbon;  // 0 to 1 along it, -1 to 1 across it, and metres from its start

#ifdef VERTEX
void PrepareRibbon() {
    vec3 spine = (u_localToWorld * vec4(0.0, 0.0, a_position.z, 1.0)).xyz;
    vec3 side = cross(u_localToWorld[2].xyz, u_eye - spine);
    side *= length(u_localToWorld[1].xyz) * inversesqrt(dot(side, side) + 1e-12);
    v_ribbon = vec3(a_position.z, a_position.y * 2.0, a_position.z * length(u_localToWorld[2].xyz));
    gl_Position = u_worldToClip * vec4(spine + side * a_position.y, 1.0);
}
#endif
