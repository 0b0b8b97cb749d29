import { post } from '@/common/api'
import * as mvrx from '@/common/endpoints/mvrx'
import type { Flag } from '@/common/records'
import type { RoomSign } from '@/store/user'
import type { OnlineDoctor, RemoteConsultTask, ShopDisease, ShopPrescCapability, StoredPresc, WantedDrugLine } from './records'

type ById = { id: string }

/** What every request for a consultation tells. Empty values are left out on the way. */
export interface ConsultRequest {
  /** "1": an older request of this user may be closed. */
  clearFlag: Flag
  doctorId: string
  diseasesId?: string
  patientId: string
  patientName: string
  patientPhone: string
  patientSaid: string
  patientUserId: string
  prescType?: string
  shopId: string
  shopUserId: string
  terminalType: 'APP'
  terminalId?: string
  version: string
  equipmentModel?: string
  wantDrugList: Pick<WantedDrugLine, 'drugId' | 'drugNum' | 'packageUnit'>[]
  diagnosisName: string
  familyHistory?: string
  medicalHistory?: string
  patientAllergy?: string
  patientCashHistoryId?: string
  liverStatus?: string
  kidneyStatus?: string
  historyPrescUrl?: string
  patientCertificateType: string
  patientIdcard?: string
}

/** Codes with which a request is refused because this user already has one: waiting, or talking. */
export const ALREADY_WAITING = '2001'
export const ALREADY_TALKING = '2010'

export const txAddDoctorPrescApp = post<ConsultRequest, string>(mvrx.txAddDoctorPrescApp, '$$request')
export const getWaitingInfo = post<{ id: string; userId: string }, { waitCnt: number }>(mvrx.getWaitingInfo)
export const getCommunicationById = post<ById, RemoteConsultTask>(mvrx.getCommunicationById)
export const shopCancelInterrogation = post<{ id: string; userId: string }, null>(mvrx.shopCancelInterrogation)
export const shopCancelInterrogationConnected = post<{ id: string; userId: string }, null>(mvrx.shopCancelInterrogationConnected)
export const changeCommunicationDoctor = post<{ taskId: string; dealId: string }, string>(mvrx.changeCommunicationDoctor)
export const shopCallVideoLog = post<{ id: string; callJson: string; resultJson: string }, null>(mvrx.shopCallVideoLog)

export const getPrescRep = post<ById, Pick<StoredPresc, 'pharmacistAuthStatus' | 'pharmacistAuthRemarks'>>(mvrx.getPrescRep)
export const editeDoctorAppraise = post<{ appraise: 0 | 3 | 5; doctorType: 'DOCTOR' | 'PHARMACIST'; taskId: string }, null>(mvrx.editeDoctorAppraise)

export const getTxSig = post<ById, RoomSign>(mvrx.getTxSig)
export const queryShopDiseasesList = post<object, ShopDisease[]>(mvrx.queryShopDiseasesList)
export const queryDocListForOnlinePresc = post<{ diseasesId?: string; shopId: string; isOnline?: Flag }, OnlineDoctor[]>(mvrx.queryDocListForOnlinePresc)
export const getDoctorInfo = post<{ id: string; userId: string }, OnlineDoctor>(mvrx.getDoctorInfo)
export const getShopCanPrescInfo = post<{ id: string; userId?: string }, ShopPrescCapability>(mvrx.getShopCanPrescInfo)
