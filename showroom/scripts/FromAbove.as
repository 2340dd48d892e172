class FromAbove {                  // a camera of the class "Camera"
  var camera;
  function Init(camera, config) { this.camera = camera; }
  function Update(x, y, z, moving, force) {
    camera.SetPosition({x: x, y: 900, z: z - 300}, true); camera.SetLookAt({x: x, y: 0, z: z}, true);
    return true;
  }
}
