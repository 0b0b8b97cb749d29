/*
 * Saves two addresses for user 1001 through the engine's saveAddress.
 */
import { saveAddress } from '../engines/addresses'

const region = { provinceCode: '320000', provinceName: '江苏省', cityCode: '320200', cityName: '无锡市', areaCode: '320281', areaName: '江阴市', areaInitCode: '9,1,5' }

// The first carries defaultFlag 1 and the second 0, so a single default is asked for. The advised
// drugs' seed is sent to the first address listed.
saveAddress({ id: '1001' }, { id: '', receiveUserName: '王秀兰', receivePhone: '13800000001', ...region, addressDetail: '人民路128号3幢502室', defaultFlag: '1' })
saveAddress(
  { id: '1001' },
  {
    id: '',
    receiveUserName: '王小明',
    receivePhone: '13800000001',
    provinceCode: '110000',
    provinceName: '北京市',
    cityCode: '110100',
    cityName: '北京市',
    areaCode: '110105',
    areaName: '朝阳区',
    areaInitCode: '0,0,2',
    addressDetail: '建国路66号',
    defaultFlag: '0',
  },
)
