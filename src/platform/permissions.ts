import { showAbove } from './above'
import { systemInfo } from './device'
import { confirm } from './ownQuestions'
import { leaveApp } from './outside'
import PermissionPanel from './PermissionPanel.vue'

/** What the app may ask for. Files need no permission: a browser gives those that the user picks. */
const permissions = {
  CAMERA: {
    name: 'camera',
    media: { video: true },
    title: '访问相机权限申请说明:',
    content: '访问相机进行二维码扫码、拍摄照片、更新个人头像、上传相关业务图片等，如禁止将不能正常使用软件相关服务。',
  },
  RECORD_AUDIO: {
    name: 'microphone',
    media: { audio: true },
    title: '录音权限申请说明:',
    content: '应用中远程审方、视频问诊等业务需要使用实时语音和视频需要获取手机录音权限，如禁止将不能正常使用软件相关服务。',
  },
}

/**
 * Asks for a permission and says why, before a page uses the camera or the microphone; true when it may go on. Only
 * Android asks ahead: other systems do it by themselves at the first use.
 */
export async function requestPermission(permissionID: keyof typeof permissions, content?: string): Promise<boolean> {
  if (systemInfo().platform !== 'android') return true
  const permission = permissions[permissionID]
  const state = await stateOf(permission.name)
  if (state === 'granted') return true
  if (state === 'denied') {
    if (await confirm('操作权限已被拒绝，请手动前往设置', { title: '提示', confirmText: '立即设置' })) await leaveApp('settings', {}, '打开手机设置中本应用的权限')
    return false
  }
  const close = showAbove(PermissionPanel, { title: permission.title, content: content ?? permission.content })
  try {
    const stream = await navigator.mediaDevices.getUserMedia(permission.media)
    stream.getTracks().forEach(track => track.stop())
    return true
  } catch (error) {
    return (error as Error).name !== 'NotAllowedError'
  } finally {
    close()
  }
}

/** A browser that can't tell asks the user. */
const stateOf = (name: string) =>
  navigator.permissions.query({ name: name as PermissionName }).then(
    ({ state }) => state,
    () => 'prompt',
  )
