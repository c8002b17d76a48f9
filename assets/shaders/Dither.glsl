// A grain of less than one step of a byte, which breaks up the bands of slow gradients.
float Dither(vec2 pixel) { return (fract(dot(pixel, vec2(0.7548777, 0.5698403))) - 0.5) / 255.0; }
